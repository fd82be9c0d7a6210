#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Completion.h"
#include "engine/ui/UiComponent.h"

namespace engine {

// Its child "bar" is as long as the value's share of the maximum. A value beyond the maximum is kept and drawn full.
class ProgressBar final : public UiComponent {
public:
    double Value() const { return _value; }
    void SetValue(double value);
    double Max() const { return _max; }
    void SetMax(double max);

    // Runs to the value, in unscaled time. Awaitable.
    Completion<> TweenValue(double value, float seconds, Callback<void()> onComplete = {});

    void SetUpright(bool upright) { _isUpright = upright; }   // grows from the bottom
    void SetReversed(bool reversed) { _isReversed = reversed; }

    // A slider: the player sets the value with a finger. Each change sends UiEvents::Changed with it.
    void SetSliding(bool slides);

protected:
    void OnBuilt() override;
    void OnSizeChanged(float addedWidth, float addedHeight) override;
    void OnFrame(float dt) override;
    void OnGone() override;

private:
    void StopTween();
    void ShowValue();
    void Slide(const UiEvent& touch);

    double _value = 0, _max = 100;
    double _from = 0, _to = 0;
    float _time = 0, _duration = 0;
    Callback<void()> _onComplete;
    std::optional<Completion<>> _completion;
    float _rest = 0, _start = 0;   // what the full bar leaves of the length, and before it
    bool _isMeasured = false;      // these two are known
    bool _isUpright = false, _isReversed = false;
};

}   // namespace engine
