#include "server/ServerClock.h"

#include "engine/core/Log.h"
#include "engine/core/value/Record.h"

#include <algorithm>
#include <exception>

namespace server {
namespace {

constexpr int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;
constexpr int64_t halfADay = 12 * hour;
constexpr int64_t longestPause = 45 * day;        // of those who play now and then
constexpr int64_t firstDay = 1'704'067'200'000;   // 2024-01-01. An empty battery sets an earlier date

// What all servers of a folder know.
struct ToldTime {
    int64_t Told = 0;      // the last time that was told
    int64_t Sure = 0;      // the same, but before a leap that is still in doubt
    int64_t Machine = 0;   // the machine's clock at that time
    int64_t Doubted = 0;   // the machine's clock when it was first found behind or far ahead; 0: it was neither
};
RECORD(ToldTime, Told, Sure, Machine, Doubted)

void Advance(ToldTime& time, int64_t now) {
    if (time.Told == 0) time.Told = time.Sure = std::max(now, firstDay);
    const int64_t passed = now - std::exchange(time.Machine, now), doubtedFor = now - time.Doubted;
    const bool isUsual = time.Told <= now && now <= time.Sure + longestPause;
    const bool isLasting = now >= firstDay && halfADay <= doubtedFor && doubtedFor <= longestPause;
    if (isUsual || isLasting) {
        time.Told = time.Sure = now;
        time.Doubted = 0;
        return;
    }
    if (doubtedFor < 0 || doubtedFor > longestPause) {   // this is a new doubt
        time.Doubted = now;
        if (now >= time.Told) time.Sure = time.Told;
    }
    // A leap ahead is told at once, since the players may have been away. So it is taken back at once, too.
    if (now >= time.Told) {
        time.Told = now;
    } else if (time.Sure < time.Told && now >= time.Sure - hour) {
        time.Told = std::max(now, time.Sure);
    } else if (0 < passed && passed < day) {
        time.Told += passed;
        time.Sure += passed;
    }
}

}   // namespace

ServerClock::ServerClock(Store& store, std::function<int64_t()> machineNowMs)
    : _store(store), _machineNowMs(std::move(machineNowMs)) {}

int64_t ServerClock::NowMs() {
    const std::lock_guard lock(_mutex);
    const int64_t now = _machineNowMs();
    if (_noted <= now && now < _noted + minute) return now + _ahead;
    _noted = now;
    try {
        _store.Run([&](Store::Texts& texts) {
            auto time = texts.Read<ToldTime>("clock");
            Advance(time, now);
            _ahead = time.Told - now;
            texts.Write("clock", time);
        });
    } catch (const std::exception& error) {
        engine::Log(engine::LogLevel::Warning, "the server's time can't be stored: ", error.what());
    }
    return now + _ahead;
}

}   // namespace server
