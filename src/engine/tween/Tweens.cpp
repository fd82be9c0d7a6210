/*
 * Moves the tweens once a frame and writes their values. Step visits the outermost tweens in the
 * order of their start; Advance adds the time, and a sequence hands what one step leaves over to
 * the next. Functions called on the way may start or kill tweens, so End just marks a state as
 * over and Reclaim frees it after the loop. Handles find their state by place and generation, and
 * a freed place gets a new generation, so old handles find nothing.
 */
#include "engine/tween/Tweens.h"

#include "engine/core/Errors.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"
#include "engine/math/Rotation.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Frame times and durations are rounded: what should end in a frame ends in it.
constexpr double rounding = 1e-6;

PerRun<Tweens> tweens;

// The flags tell a target or owner that has gone from one that was never set.
bool HasLostSomeone(const TweenState& state) {
    return (state.hasTarget && !state.target) || (state.hasOwner && !state.owner);
}

template <class Function, class... Arguments>
void CallIfAny(const Function& function, Arguments... arguments) {
    if (function) CallGuarded("a tween", [&] { function(arguments...); });
}

}   // namespace

void Property::WriteSome(void* object, const float* values, uint8_t chosen) const {
    // With a Count of 2 this is 3, so the default mask 15 writes both numbers directly. A mask of
    // 2 reads both, replaces the second and leaves the first as the object has it now.
    const int all = (1 << Count) - 1;
    if ((chosen & all) == 0) return;
    if ((chosen & all) == all) return Write(object, values);
    float mixed[4];
    Read(object, mixed);
    for (int i = 0; i < Count; ++i)
        if (chosen >> i & 1) mixed[i] = values[i];
    Write(object, mixed);
}

Tweens::Tweens() {
    _calls = Loop::At(engine::Step::Tweens).Add([this] { Step(); });
}

Tweens::~Tweens() {
    // Goes by index and reads the size each time, because a cancelled waiter may start a tween and
    // so move the list's storage.
    for (size_t i = 0; i < _playing.size(); ++i) End(*_playing[i].state, false);
}

Tweens& Tweens::Get() { return *tweens; }
Tweens* Tweens::Existing() { return tweens.Existing(); }

Tween Tweens::Add(std::unique_ptr<TweenState> state) {
    if (_freePlaces.empty()) {
        // A new slot passes through the free list too, so both cases take their place from its
        // back.
        _freePlaces.push_back(uint32_t(_slots.size()));
        _slots.emplace_back();
    }
    const uint32_t place = _freePlaces.back();
    _freePlaces.pop_back();
    // The object stays null until Begin fills it in, so a tween that still waits for its delay
    // loses no numbers to another one.
    _playing.push_back({state.get(), place, nullptr});
    _slots[place].state = std::move(state);
    ++_running;
    return Tween(place, _slots[place].generation);
}

TweenState* Tweens::Find(Tween tween) const {
    if (tween._place >= _slots.size() || _slots[tween._place].generation != tween._generation) return nullptr;
    TweenState* state = _slots[tween._place].state.get();
    // A tween whose target has gone counts as over here, even before Advance ends it.
    return state && state->isRunning && !HasLostSomeone(*state) ? state : nullptr;
}

void Tweens::KillAllOf(std::span<Life* const> lives) {
    if (lives.empty()) return;
    // The list can grow but not shrink in this loop, since erasing is left to Reclaim. A killed
    // step makes its sequence end when that next advances to it.
    for (size_t i = 0, count = _playing.size(); i < count; ++i) {
        TweenState& state = *_playing[i].state;
        const Referable* target = state.target.Get();
        const Referable* owner = state.owner.Get();
        const auto isTiedTo = [&](const Referable* life) { return life == target || life == owner; };
        if (std::ranges::any_of(lives, isTiedTo)) Kill(state);
    }
}

void Tweens::Step() {
    const size_t count = _playing.size();   // one that starts meanwhile moves from the next frame on
    for (size_t i = 0; i < count; ++i) {
        TweenState& state = *_playing[i].state;
        // Steps get their time from the outermost sequence, so its isUnscaled decides for them and
        // their own is not read. Advance changes the variable, hence a fresh one for each tween.
        double seconds = double(state.isUnscaled ? Clock::UnscaledDt() : Clock::Dt());
        if (state.isRunning && !state.isStep) Advance(state, seconds);
    }
    Reclaim();
}

// An ended step stays as long as isStep is set, because its sequence may rewind it. Raising the
// generation keeps old handles from finding the next tween at this place.
void Tweens::Reclaim() {
    std::erase_if(_playing, [this](const Playing& playing) {
        if (playing.state->isRunning || playing.state->isStep) return false;
        ++_slots[playing.place].generation;
        _slots[playing.place].state.reset();
        _freePlaces.push_back(playing.place);
        return true;
    });
}

Tweens::Outcome Tweens::Advance(TweenState& state, double& seconds) {
    // For a step that ended before its turn: a completed one lets the sequence go on, a killed one
    // ends it.
    if (!state.isRunning) return state.isComplete ? Outcome::Done : Outcome::Killed;
    if (HasLostSomeone(state)) {
        End(state, false);
        return Outcome::Killed;
    }
    state.time += seconds;
    double passed = state.time - state.delay;
    if (passed < 0) return Outcome::Running;
    if (!state.hasBegun) Begin(state);
    // Steps get no time that the sequence's own delay used up: with a delay of 0.1 and a first
    // frame of 0.25 they move by 0.15.
    if (!state.steps.empty()) return AdvanceSteps(state, seconds = std::min(seconds, passed));

    if (passed + rounding >= state.duration && !StartNextPass(state, passed)) {
        // What the tween didn't need goes to the next step: a duration of 0.5 with 0.65 passed
        // leaves 0.15.
        seconds = std::clamp(passed - state.duration, 0.0, seconds);
        Complete(state);
        return Outcome::Done;
    }
    const float done = state.curve ? state.curve->Evaluate(float(passed / state.duration))
                                   : Ease(state.ease, float(passed), float(state.duration), state.overshoot);
    std::array<float, 4> values;
    for (size_t i = 0; i < values.size(); ++i) values[i] = state.from[i] + (state.to[i] - state.from[i]) * done;
    Show(state, values);
    // The function that Show called may have ended this tween.
    return state.isRunning ? Outcome::Running : Outcome::Killed;
}

// Goes on to the pass that the time has reached, or returns false when none is left. With a
// duration of 1, five repeats and 2.25 passed, two passes are counted and the new one stands at
// 0.25. With two repeats and 3.25 passed, three passes exceed the two left, so `passed` becomes
// 1.25 and Advance finds 0.25 left over. A tween without duration makes one pass a frame.
bool Tweens::StartNextPass(TweenState& state, double& passed) {
    const double passes = state.duration > 0 ? std::floor((passed + rounding) / state.duration) : 1;
    const int left = state.repeats - state.repeated;
    if (state.repeats >= 0 && passes > left) {
        passed -= left * state.duration;
        return false;
    }
    if (state.repeats > 0) state.repeated += int(passes);
    passed = state.duration > 0 ? std::max(0.0, passed - passes * state.duration) : 0;
    // The delay counts as served, so it comes before the first pass but not between passes.
    state.time = state.delay + passed;
    return true;
}

Tweens::Outcome Tweens::AdvanceSteps(TweenState& state, double& seconds) {
    // A finished step leaves its spare time in `seconds`, so several short steps can end within
    // one frame.
    for (; state.step < state.steps.size(); ++state.step) {
        const Outcome outcome = Advance(*state.steps[state.step], seconds);
        if (!state.isRunning) return Outcome::Killed;   // by a function of the step
        if (outcome == Outcome::Running) return Outcome::Running;
        if (outcome == Outcome::Killed) {
            End(state, false);
            return Outcome::Killed;
        }
    }
    // Endless repeats are −1 while `repeated` stays 0, so the two never meet.
    if (state.repeats == state.repeated) {
        Complete(state);
        return Outcome::Done;
    }
    if (state.repeats > 0) ++state.repeated;
    state.step = 0;
    // The new pass starts with the next frame; what is left of this one is not used.
    for (TweenState* step : state.steps) Rewind(*step);
    return Outcome::Running;
}

// Meant for steps that have ended, as each is counted as running again. `hasStart` stays set, so
// the next pass starts from the same value as the first and not from where that one ended. A
// step's delay is waited for again.
void Tweens::Rewind(TweenState& step) {
    step.time = 0;
    step.step = 0;
    step.repeated = 0;
    step.hasBegun = step.isComplete = false;
    step.isRunning = true;
    ++_running;
    for (TweenState* inner : step.steps) Rewind(*inner);
}

void Tweens::Begin(TweenState& state) {
    state.hasBegun = true;
    const Property* property = state.property;
    if (!property) return;
    // Read just once, after the delay. For an angle `to` becomes the start plus the shortest turn,
    // so the plain mixing in Advance goes that way and Complete lands on the same value.
    if (!std::exchange(state.hasStart, true)) {
        property->Read(state.object, state.from.data());
        if (property->IsAngle)
            for (int i = 0; i < property->Count; ++i)
                state.to[size_t(i)] = state.from[size_t(i)] + ShortestTurn(state.from[size_t(i)], state.to[size_t(i)]);
    }
    // The later tween takes its numbers from those already at work on the same property: an older
    // mask of 3 against a new one of 2 leaves 1. The older tween runs on to its end, even with a
    // mask of 0. An entry has an object only if its state has a property; `hasBegun` leaves out
    // rewound steps, whose entry still holds the object.
    for (Playing& other : _playing) {
        if (other.state == &state)
            other.object = state.object;
        else if (other.object == state.object && other.state->isRunning && other.state->hasBegun &&
                 other.state->property->Name == property->Name)
            other.state->chosen &= uint8_t(~state.chosen);
    }
}

void Tweens::Show(TweenState& state, const std::array<float, 4>& values) {
    if (state.property) state.property->WriteSome(state.object, values.data(), state.chosen);
    CallIfAny(state.function, values[0]);
}

void Tweens::Complete(TweenState& state) {
    // Without this an angle would still have its unturned end value, and older tweens would keep
    // their numbers.
    if (!state.hasBegun) Begin(state);
    // Running steps complete in order, each setting its end value and calling its onDone; a
    // sequence itself has nothing to show.
    for (TweenState* step : state.steps)
        if (step->isRunning) Complete(*step);
    Show(state, state.to);
    if (state.isRunning) End(state, true);
}

// Lets Reclaim free the steps at all depths together with the outermost sequence.
void Tweens::ReleaseSteps(TweenState& sequence) {
    for (TweenState* step : sequence.steps) {
        step->isStep = false;
        ReleaseSteps(*step);
    }
}

void Tweens::End(TweenState& state, bool isComplete) {
    if (!state.isRunning) return;
    // Cleared before anything is called, so a function that kills this tween again returns at once
    // and `_running` is lowered once.
    state.isRunning = false;
    state.isComplete = isComplete;
    --_running;
    for (TweenState* step : state.steps) End(*step, false);
    if (!state.isStep) ReleaseSteps(state);   // a sequence within another one may play again
    // The state is still in its slot here, so onDone may start tweens. It runs before the waiters
    // end; a killed tween skips it and cancels them.
    if (isComplete) CallIfAny(state.onDone);
    while (detail::Wait* waiter = state.waiters.First()) isComplete ? waiter->End() : waiter->Cancel();
}

}   // namespace engine
