#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"
#include "engine/math/Curve.h"
#include "engine/math/Easing.h"
#include "engine/tween/Property.h"

#include <array>
#include <vector>

namespace engine {

class TweenWait;
struct TweenState;

// An animation of a value over time. This is a handle: copies are the same tween, and it is null once the tween is
// over. The options chain:
//     TweenPosition(node, {0, 3}, 0.5f).Delay(0.1f).Ease(EaseType::BackOut).OnDone([] { … });
//     co_await TweenAlpha(sprite, 0, 0.3f);
// By default it runs on game time and eases out. It ends, without completion, when its target or its owner is
// destroyed; a task that waits for it is then cancelled.
class Tween {
public:
    Tween() = default;

    Tween Delay(float seconds) const;   // the start value is read after it
    Tween Ease(EaseType type, float overshoot = DefaultOvershoot) const;
    Tween Ease(Curve curve) const;
    Tween Repeat(int times) const;   // so many more times from the start; −1: for ever
    Tween Unscaled() const;          // also runs while the game is paused
    Tween OwnedBy(const Referable& owner) const;
    Tween OnDone(Callback<void()> function) const;

    explicit operator bool() const { return State() != nullptr; }

    // Stops where it is; or sets the end value and completes.
    void Kill(bool complete = false) const;

    TweenWait operator co_await() const;   // over at once for one that has ended

    static int Count();   // of those that are running

private:
    friend class Tweens;
    friend class TweenWait;
    Tween(uint32_t place, uint32_t generation) : _place(place), _generation(generation) {}
    TweenState* State() const;
    template <class Change>
    Tween With(Change change) const;

    uint32_t _place = 0;
    uint32_t _generation = 0;
};

// Changes a property of an object; `chosen` has a bit for each of its numbers that takes part.
template <class T>
Tween TweenProperty(T& target, const Property& property, std::array<float, 4> to, float seconds, uint8_t chosen = 15);

// Calls the function with every value on the way; the last one is `to` exactly.
Tween TweenFloat(float from, float to, float seconds, Callback<void(float)> function);

// Nothing but time: a step of a sequence.
Tween TweenPause(float seconds);

// One after the other. The steps belong to the sequence from now on; when one is killed or loses its target, all end.
Tween TweenSequence(std::vector<Tween> steps);

namespace detail {
Tween StartTween(const Referable& target, void* object, const Property& property, std::array<float, 4> to,
                 float seconds, uint8_t chosen);
}   // namespace detail

template <class T>
Tween TweenProperty(T& target, const Property& property, std::array<float, 4> to, float seconds, uint8_t chosen) {
    return detail::StartTween(target, &target, property, to, seconds, chosen);
}

class TweenWait final : public detail::Wait {
public:
    explicit TweenWait(Tween tween) : _tween(tween) {}
    ~TweenWait() override = default;
    bool await_ready() const noexcept { return !_tween; }

protected:
    bool Start() override;

private:
    Tween _tween;
};

}   // namespace engine
