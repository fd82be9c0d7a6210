/*
 * Turns calls on a tween handle into changes of the TweenState that Tweens keeps. An option looks
 * its state up again through With, changes it there and returns the same handle, so a chain goes
 * on and does nothing once the tween is over. The functions that start a tween fill a fresh state
 * and give it to Tweens::Add, which owns it from then on and returns the handle.
 */
#include "engine/tween/Tween.h"

#include "engine/core/Callback.h"
#include "engine/tween/Tweens.h"

namespace engine {
namespace {

std::unique_ptr<TweenState> StateOf(float seconds) {
    auto state = std::make_unique<TweenState>();
    state->duration = double(seconds);
    return state;
}

}   // namespace

// Generations of slots start at 1, so 0 marks a null handle, which is answered without asking for
// Tweens.
TweenState* Tween::State() const { return _generation ? Tweens::Get().Find(*this) : nullptr; }

template <class Change>
Tween Tween::With(Change change) const {
    if (TweenState* state = State()) change(*state);
    return *this;
}

Tween Tween::Delay(float seconds) const {
    return With([=](TweenState& state) { state.delay = double(seconds); });
}

Tween Tween::Ease(EaseType type, float overshoot) const {
    return With([=](TweenState& state) {
        state.ease = type;
        state.overshoot = overshoot;
        // Advance prefers a curve to the ease type, so a curve set earlier would hide this choice.
        state.curve.reset();
    });
}

Tween Tween::Ease(Curve curve) const {
    return With([&](TweenState& state) { state.curve = std::move(curve); });
}

Tween Tween::Repeat(int times) const {
    // Passes already made no longer count: the new number applies from the present pass on.
    return With([=](TweenState& state) { state.repeats = times, state.repeated = 0; });
}

Tween Tween::Unscaled() const {
    return With([](TweenState& state) { state.isUnscaled = true; });
}

Tween Tween::OwnedBy(const Referable& owner) const {
    return With([&](TweenState& state) {
        state.owner = owner;
        // Kept apart from the reference, which is null both without an owner and after the owner's
        // end.
        state.hasOwner = true;
    });
}

Tween Tween::OnDone(Callback<void()> function) const {
    return With([&](TweenState& state) { state.onDone = std::move(function); });
}

void Tween::Kill(bool complete) const {
    With([=](TweenState& state) { complete ? Tweens::Get().Complete(state) : Tweens::Get().Kill(state); });
}

TweenWait Tween::operator co_await() const { return TweenWait(*this); }

int Tween::Count() {
    const Tweens* all = Tweens::Existing();
    return all ? all->Count() : 0;
}

bool TweenWait::Start() {
    // Needs a tween that still runs, which await_ready checks. Tweens::End later goes through this
    // list and ends or cancels each waiter.
    _tween.State()->waiters.PushBack(*this);
    return true;
}

Tween detail::StartTween(const Referable& target, void* object, const Property& property, std::array<float, 4> to,
                         float seconds, uint8_t chosen) {
    auto state = StateOf(seconds);
    state->target = target;
    state->hasTarget = true;
    state->object = object;
    state->property = &property;
    state->to = to;
    state->chosen = chosen;
    return Tweens::Get().Add(std::move(state));
}

Tween TweenFloat(float from, float to, float seconds, Callback<void(float)> function) {
    auto state = StateOf(seconds);
    state->from[0] = from;
    state->to[0] = to;
    state->function = std::move(function);
    return Tweens::Get().Add(std::move(state));
}

// With neither a property nor a function there is nothing to show, and just the duration counts.
Tween TweenPause(float seconds) { return TweenFloat(0, 0, seconds, {}); }

Tween TweenSequence(std::vector<Tween> steps) {
    auto state = StateOf(0);
    for (const Tween step : steps) {
        TweenState* found = Tweens::Get().Find(step);
        // Leaves out a step that is over or already belongs to a sequence, so {a, a} gives one
        // step. The plain pointer stays valid because Reclaim keeps a state while isStep is set.
        if (!found || found->isStep) continue;
        found->isStep = true;
        state->steps.push_back(found);
    }
    return Tweens::Get().Add(std::move(state));
}

}   // namespace engine
