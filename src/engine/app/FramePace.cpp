#include "engine/app/FramePace.h"

#include <thread>
#include <utility>

namespace engine {

double FramePace::Wait(double frameTime) {
    const auto length = std::chrono::duration_cast<BootClock::duration>(std::chrono::duration<double>(frameTime));
    _due += length;
    BootClock::time_point now = BootClock::now();
    // With vsync, frames come a little early or late, so one that is nearly due counts as due.
    if (now < _due - length / 8) {
        std::this_thread::sleep_for(_due - now);
        now = BootClock::now();
    }
    if (now > _due + length) _due = now;   // late frames aren't caught up with
    return std::chrono::duration<double>(now - std::exchange(_last, now)).count();
}

void FramePace::Restart() { _due = _last = BootClock::now(); }

}   // namespace engine
