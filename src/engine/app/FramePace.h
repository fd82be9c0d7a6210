#pragma once

#include <chrono>

namespace engine {

// Holds the loop to its frame rate in real time.
class FramePace {
public:
    // Waits until the next frame is due. Returns the seconds since the last one.
    double Wait(double frameTime);

    // Time that passed outside the game doesn't count.
    void Restart();

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point _due = Clock::now(), _last = _due;
};

}   // namespace engine
