#include "engine/diagnostics/Fps.h"

#include "engine/core/Clock.h"
#include "engine/core/PerRun.h"

#include <cmath>

namespace engine {
namespace {

struct FpsState {
    int frames = 0, fps = 0;
    double since = Clock::RealTime();
};
PerRun<FpsState> fpsState;

}   // namespace

int Fps() { return fpsState->fps; }

void CountFrame() {
    constexpr double interval = 0.2;
    FpsState& s = *fpsState;
    ++s.frames;
    const double passed = Clock::RealTime() - s.since;
    if (passed <= interval) return;
    s.fps = int(std::ceil(s.frames / passed - 1e-6));
    s.frames = 0;
    s.since += passed;
}

}   // namespace engine
