#pragma once

#include "server/Store.h"

#include <cstdint>
#include <functional>
#include <mutex>

namespace server {

// The time that the players are told: the computer's, unless that is wrong.
//
// Time doesn't go back. While the computer's clock is behind the last time that was told, time goes on from there. But
// perhaps the clock was ahead before. So it is believed when it is still behind half a day later, and at once when it
// returns into a leap of more than 45 days that it has just made.
class ServerClock {
public:
    // Both in milliseconds since 1970.
    ServerClock(Store& store, std::function<int64_t()> machineNowMs);
    int64_t NowMs();   // thread-safe

private:
    Store& _store;
    std::function<int64_t()> _machineNowMs;
    std::mutex _mutex;
    int64_t _noted = 0;   // the machine's time when the store was last asked
    int64_t _ahead = 0;   // of the machine's clock
};

}   // namespace server
