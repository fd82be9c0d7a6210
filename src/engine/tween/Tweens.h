#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Recycling.h"
#include "engine/core/event/Subscription.h"
#include "engine/tween/Tween.h"

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace engine {

struct TweenState : Recycled {
    // It changes a property of the target, or calls the function.
    Ref<const Referable> target, owner;
    bool hasTarget = false, hasOwner = false;
    void* object = nullptr;   // the target as the property sees it
    const Property* property = nullptr;
    uint8_t chosen = 0;   // of the property's numbers, less those that a later tween has taken over
    std::array<float, 4> from{}, to{};
    Callback<void(float)> function;
    RecycledVector<TweenState*> steps;   // of a sequence
    size_t step = 0;

    double time = 0;   // since the start of the present pass, with the delay
    double delay = 0, duration = 0;
    EaseType ease = EaseType::QuadOut;
    float overshoot = DefaultOvershoot;
    std::optional<Curve> curve;
    int repeats = 0, repeated = 0;
    bool isUnscaled = false;

    bool isRunning = true, hasBegun = false, isComplete = false;
    bool hasStart = false;   // `from` is known, also for the next pass of its sequence
    bool isStep = false;     // moved and kept by its sequence
    Callback<void()> onDone;
    LinkedList<detail::Wait> waiters;
};

// All tweens of a run.
class Tweens {
public:
    Tweens();
    ~Tweens();
    static Tweens& Get();
    static Tweens* Existing();   // null before the first tween

    Tween Add(std::unique_ptr<TweenState> state);
    TweenState* Find(Tween tween) const;

    void Complete(TweenState& state);
    void Kill(TweenState& state) { End(state, false); }
    // Kills the tweens whose target or owner is one of these.
    void KillAllOf(std::span<Life* const> lives);

    int Count() const { return _running; }

private:
    struct Slot {
        std::unique_ptr<TweenState> state;
        uint32_t generation = 1;
    };
    struct Playing {
        TweenState* state;
        uint32_t place;
        const void* object;   // a copy of the state's, because every new tween compares itself with all of them
    };
    enum class Outcome { Running, Done, Killed };

    void Step();
    Outcome Advance(TweenState& state, double& seconds);   // leaves the time that it didn't need
    Outcome AdvanceSteps(TweenState& state, double& seconds);
    bool StartNextPass(TweenState& state, double& passed);
    void Rewind(TweenState& step);
    void Begin(TweenState& state);
    void Show(TweenState& state, const std::array<float, 4>& values);
    void End(TweenState& state, bool isComplete);
    static void ReleaseSteps(TweenState& sequence);
    void Reclaim();

    std::vector<Slot> _slots;
    std::vector<uint32_t> _freePlaces;
    std::vector<Playing> _playing;   // in the order of their start
    int _running = 0;
    Subscription _calls;
};

}   // namespace engine
