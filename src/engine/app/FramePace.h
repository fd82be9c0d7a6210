#pragma once

#include "engine/core/BootClock.h"

namespace engine {

// Limits the loop to its frame rate in real time.
class FramePace {
public:
    // Waits until the next frame is due. Returns the seconds since the last one.
    double Wait(double frameTime);

    // Time that passed outside the game doesn't count.
    void Restart();

private:
    BootClock::time_point _due = BootClock::now(), _last = _due;
};

}   // namespace engine
