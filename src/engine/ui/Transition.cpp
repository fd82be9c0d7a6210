/*
 * Plays a planned animation by setting the parts of a component to the values that belong to a
 * moment. Play resets the state and hands the transition to UiRoot; Advance then moves the time on
 * and lets Show apply the steps touched since the last frame. Begin prepares each pass, and a run
 * ends in Complete or in Stop, which both unlink it.
 */
#include "engine/ui/Transition.h"

#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/package/UiTemplate.h"

#include <algorithm>
#include <cmath>

namespace engine {

Transition::Transition(UiComponent& owner, std::string name, const TransitionPlan* plan)
    : _owner(owner), _name(std::move(name)), _plan(plan) {}
Transition::~Transition() = default;

float Transition::Duration() const { return _plan ? _plan->Duration : 0; }

Completion<> Transition::Play(int times, float delay, Callback<void()> onComplete, float from) {
    // Cancels the completion of a run still going, before its members are overwritten below.
    Stop(false, false);
    _onComplete = std::move(onComplete);
    const Completion<> completion;
    _completion = completion;
    _timesLeft = times;
    _delay = delay;
    _time = from;
    _isPlaying = true;
    _isPaused = false;
    _startedNow = true;
    if (_delay <= 0) Begin();
    UiRoot::Get().AddPlaying(*this);
    return completion;
}

UiObject* Transition::Part(int index) {
    if (_parts.empty()) {
        // Paths are looked up once; an empty one means the owner. A path that finds nothing stays
        // in the list as null, and callers skip it.
        for (const std::string& path : _plan->Parts) _parts.push_back(path.empty() ? &_owner : _owner.Child(path));
    }
    return _parts[static_cast<size_t>(index)].Get();
}

// Steps that begin later are already set to their first value; of several steps the earliest counts.
void Transition::Begin() {
    if (!_plan) return;
    // Backwards, so that where several steps set the same thing, the first in the list writes last
    // and wins.
    for (auto step = _plan->Steps.rbegin(); step != _plan->Steps.rend(); ++step) {
        if (step->Duration <= 0) continue;
        if (UiObject* part = Part(step->Part)) step->Show(*part, 0);
    }
    // From −1 rather than 0, since Show skips steps that end at or before its start, and an
    // instant step at 0 would be lost.
    Show(-1, _time);
}

void Transition::Show(float from, float to) {
    if (!_plan) return;
    for (const TransitionPlan::Step& step : _plan->Steps) {
        // A step at 0.2 lasting 0.3, played twice, ends at 0.8. A frame from 0.7 to 0.9 caps its
        // passes at 2, so pass is 1 and share is 1, or 0 if it goes back.
        const float end = step.At + step.Duration * static_cast<float>(std::max(step.Times, 1));
        const bool isForever = step.Times < 0;
        if (step.At > to || (!isForever && end <= from)) continue;
        UiObject* part = Part(step.Part);
        if (!part) continue;
        if (step.Duration <= 0) {
            step.Show(*part, 1);
            continue;
        }
        float passes = (to - step.At) / step.Duration;
        if (!isForever) passes = std::min(passes, static_cast<float>(step.Times));
        // The last moment of a pass belongs to it, not to the next one.
        const float pass = std::max(std::ceil(passes) - 1, 0.f);
        float share = passes - pass;
        if (step.GoesBack && std::fmod(pass, 2.f) == 1) share = 1 - share;
        step.Show(*part, Ease(step.Easing, share));
    }
}

void Transition::Advance() {
    if (_isPaused) return;
    float dt = _usesGameTime ? Clock::Dt() : Clock::UnscaledDt();
    if (std::exchange(_startedNow, false) && _delay <= 0) dt = 0;   // the first frame shows the start values
    if (_delay > 0) {
        _delay -= dt;
        if (_delay > 0) return;
        // What the delay left of this frame counts: 0.05 of delay and a dt of 0.08 start at 0.03.
        dt = -_delay;
        _delay = 0;
        Begin();
    }
    const float duration = Duration(), before = _time;
    _time += dt;
    if (_time < duration) return Show(before, _time);
    if (dt <= 0 && duration <= 0) return;   // over in the next frame
    Show(before, duration);
    if (_timesLeft > 0 && --_timesLeft == 0) return Complete();
    _time = duration > 0 ? std::fmod(_time, duration) : 0;
    Begin();
}

void Transition::Complete() {
    _isPlaying = false;
    Unlink();
    // Both are moved out first, so that a callback which plays the transition again keeps its new
    // ones.
    const auto onComplete = std::exchange(_onComplete, nullptr);
    auto completion = std::exchange(_completion, std::nullopt);
    if (onComplete) CallGuarded("a transition's completion", onComplete);
    if (completion) completion->Resolve();
}

void Transition::Stop(bool atEnd, bool complete) {
    if (!_isPlaying) return;
    _isPlaying = false;
    Unlink();
    if (atEnd) Show(std::max(_time, -1.f), Duration());
    if (complete) return Complete();
    _onComplete = nullptr;
    if (auto completion = std::exchange(_completion, std::nullopt)) completion->Cancel();
}

}   // namespace engine
