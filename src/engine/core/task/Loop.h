#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/event/Hooks.h"

namespace engine {

// The steps of a frame, in their order. Physics runs once for every 0.02 s of game time. At End, the memory of
// destroyed scene objects is freed.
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

    // The functions that run in a step.
    static HookList& At(Step step);

private:
    void PlayPhysics();

    double _physicsTime = 0;   // not yet played
};

// Runs the function at the end of the frame, in the order of the calls.
void Defer(Callback<void()> function);

}   // namespace engine
