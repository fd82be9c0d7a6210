/*
 * Gives the child "bar" a length that matches the value. `OnBuilt` measures the full bar once, and
 * `ShowValue` derives length and position from that whenever value, maximum or size change. The
 * value comes from `SetValue`, from a finger through `Slide`, or frame by frame from a tween; the
 * first two end a running tween.
 */
#include "engine/ui/control/ProgressBar.h"

#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/ui/control/Loader.h"

#include <algorithm>

namespace engine {

void ProgressBar::SetValue(double value) {
    StopTween();
    _value = value;
    ShowValue();
}

void ProgressBar::SetMax(double max) {
    _max = max;
    ShowValue();
}

void ProgressBar::OnBuilt() {
    if (const UiObject* bar = Child("bar")) {
        // A bar 180 wide at 10 in a component of 200 gives a rest of 20 and a start of 10.
        _rest = _isUpright ? Height() - bar->Height() : Width() - bar->Width();
        _start = _isUpright ? bar->Y() : bar->X();
    }
    _isMeasured = true;
    ShowValue();
}

void ProgressBar::OnSizeChanged(float addedWidth, float addedHeight) {
    UiComponent::OnSizeChanged(addedWidth, addedHeight);
    ShowValue();
}

void ProgressBar::ShowValue() {
    UiObject* bar = Child("bar");
    // Shortening the bar before it is measured would make the short length count as the full one.
    if (!bar || (IsFromPackage() && !_isMeasured)) return;
    const auto share = static_cast<float>(_max > 0 ? std::clamp(_value / _max, 0.0, 1.0) : 0);
    const float full = std::max(0.f, (_isUpright ? Height() : Width()) - _rest);
    // With a full length of 180, a start of 10 and a share of 0.25, the bar is 45 long and begins
    // at 10, or at 145 if reversed. Upright swaps the two cases, as y runs downwards.
    const float length = full * share, start = _start + (_isReversed != _isUpright ? full - length : 0);
    if (_isUpright) {
        bar->SetHeight(length);
        bar->SetY(start);
    } else {
        bar->SetWidth(length);
        bar->SetX(start);
    }
}

void ProgressBar::SetSliding(bool slides) {
    SetOpaque(slides);
    // Cleared first, so that switching it on twice doesn't add the handlers twice.
    Clear(UiEvents::TouchBegin);
    Clear(UiEvents::TouchMove);
    if (!slides) return;
    On(UiEvents::TouchBegin, [this](UiEvent& touch) {
        touch.Capture();
        Slide(touch);
    });
    On(UiEvents::TouchMove, [this](UiEvent& touch) { Slide(touch); });
}

// Reverses the calculation of `ShowValue`. At least 1 for the full length avoids dividing by zero.
void ProgressBar::Slide(const UiEvent& touch) {
    const Vector2 finger = FromRoot({touch.X, touch.Y});
    const float full = std::max(1.f, (_isUpright ? Height() : Width()) - _rest);
    const float share = std::clamp(((_isUpright ? finger.y : finger.x) - _start) / full, 0.f, 1.f);
    SetValue(_max * double(_isReversed != _isUpright ? 1 - share : share));
    Dispatch(UiEvents::Changed, _value);
}

Completion<> ProgressBar::TweenValue(double value, float seconds, Callback<void()> onComplete) {
    StopTween();
    const Completion<> completion;
    _completion = completion;
    _onComplete = std::move(onComplete);
    _from = _value, _to = value;
    _time = 0, _duration = seconds;
    WantUpdates();
    return completion;
}

// The callback is dropped without a call. The member is emptied before `Cancel`, so a tween
// started in response isn't lost.
void ProgressBar::StopTween() {
    _onComplete = nullptr;
    if (auto completion = std::exchange(_completion, std::nullopt)) completion->Cancel();
}

void ProgressBar::OnFrame(float) {
    if (!_completion) return;
    _time += Clock::UnscaledDt();
    // A duration of 0 is over in the first frame, before anything is divided by it.
    const bool isOver = _time >= _duration;
    _value = isOver ? _to : _from + (_to - _from) * double(_time / _duration);
    ShowValue();
    if (!isOver) return;
    // Both are taken out first, because the callback may start another tween, which fills these
    // members again.
    const auto onComplete = std::exchange(_onComplete, nullptr);
    auto completion = std::exchange(_completion, std::nullopt);
    if (onComplete) CallGuarded("a progress bar's completion", onComplete);
    completion->Resolve();
}

void ProgressBar::OnGone() { StopTween(); }

}   // namespace engine
