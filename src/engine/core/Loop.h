#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Hooks.h"

#include <functional>

namespace engine {

// The steps of a frame, in their order. Physics runs once for every 0.02 s that have passed, End destroys what was
// released during the frame.
enum class Step { Events, UiInput, Deliveries, Physics, Frame, Tweens, Tasks, Trees, Animation, Late, Ui, Draw, End };

// The sources that are polled in the step Deliveries, after posted functions.
namespace DeliveryOrder {
constexpr int Http = -2, Assets = -1, Kits = 0;
}

// One run of the program: everything that the run shares lives as long as its loop. There is one at a time.
class Loop {
public:
    enum class Time { Real, Virtual };

    explicit Loop(Time time);
    ~Loop();
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;

    // Runs one frame of the given length.
    void Frame(double seconds);

    // Where the parts of the engine and the game put their functions.
    static HookList& At(Step step);

private:
    void PlayPhysics();

    double _physicsTime = 0;   // gathered, not yet played
};

// Runs the function at the end of the frame, in the order of the calls.
void Defer(std::function<void()> function);

}   // namespace engine
