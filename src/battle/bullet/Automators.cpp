/*
 * Writes a time-dependent value into one float of the SpreadPattern on the same object. Once the
 * initial delay has passed, each frame asks Step for the value and stores it through Setting.
 * AutomateLinear computes it from the accumulated time, while AutomateStepped takes it from a list
 * and also starts the pattern's fire at each new entry. Both finish by disabling the component,
 * and without a pattern nothing runs.
 */
#include "battle/bullet/Automators.h"

#include "battle/bullet/SpreadPattern.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"

namespace game::battle {

using engine::Clock;

void AutomateBase::OnCreated() {
    InitialDelay = std::abs(InitialDelay);
    _pattern = Object().Get<SpreadPattern>();
}

void AutomateBase::OnFrame() {
    if (!_pattern || !_delay.RunOnce(float(InitialDelay))) return;
    // A Step without a value, as with an empty list of steps, leaves the setting alone.
    if (const std::optional<float> value = Step()) Setting() = *value;
}

float& AutomateBase::Setting() const {
    // Must keep the order of ControlType, whose value is the index: SpreadY comes before SpreadX
    // in both.
    static constexpr float PatternLayout::*settings[] = {
        &PatternLayout::ExitPointOffset, &PatternLayout::Pitch,          &PatternLayout::SpreadDegrees,
        &PatternLayout::SpreadRadius,    &PatternLayout::CenterRotation, &PatternLayout::SpreadYAxis,
        &PatternLayout::SpreadXAxis,     &PatternLayout::ParentRotation};
    return _pattern->*settings[int(Destination)];
}

std::optional<float> AutomateLinear::Step() {
    _accumulator += Clock::Dt();
    // The share of the way covered so far: from 10 to 30 at speed 5, two seconds give 2 * 5 / 20 =
    // 0.5. Equal ends divide by 1 instead of 0.
    const float progress = _accumulator * std::abs(Speed) / (From == To ? 1 : std::abs(From - To));
    switch (Behavior) {
        case ControlBehavior::SinglePass:
            // Disabling doesn't cut this call short, so the end value is still written.
            if (Curve.Evaluate(progress) >= 1) SetEnabled(false);
            return Between(Curve.Evaluate(progress));
        case ControlBehavior::Continuous:
            return Continuous(progress);
        case ControlBehavior::PingPong:
            return PingPong(progress);
        case ControlBehavior::Randomized:
            return Randomized();
    }
    return std::nullopt;
}

float AutomateLinear::Between(float share) const {
    return Ease ? engine::SmoothStep(From, To, share) : engine::Lerp(From, To, share);
}

bool AutomateLinear::CountCycle() {
    // Zero returns before anything is counted. With 3 cycles, the third call disables the
    // component and returns true.
    if (TotalCycles == 0 || ++_totalCycles < std::abs(TotalCycles)) return false;
    SetEnabled(false);
    return true;
}

float AutomateLinear::Continuous(float progress) {
    // Without a cycle count the value runs on past To, and neither Curve nor Ease applies: from 0
    // to 90 at speed 30, it is 120 after four seconds.
    if (TotalCycles == 0) return From + _accumulator * std::abs(Speed) * (From > To ? -1.f : 1.f);
    const float share = Curve.Evaluate(progress);
    // A cycle is counted only once the share reaches 1. After the last one the value rests at the
    // end of the way; otherwise it starts over at From.
    if (share < 1 || CountCycle()) return Between(share);
    _accumulator = 0;
    return From;
}

float AutomateLinear::PingPong(float progress) {
    const float share = Curve.Evaluate(TriangleWave(progress));
    const float before = std::exchange(_currentPing, share);
    if (share < before) _isRev = true;
    // A cycle is a way there and back. _isRev marks the fall, and the first rise after it counts
    // the cycle, so the last one ends exactly on From.
    if (share > before && std::exchange(_isRev, false) && CountCycle()) return From;
    return Between(share);
}

float AutomateLinear::Randomized() {
    if (!std::exchange(_hasRand, true)) {
        _prevRand = engine::SharedRandom().Range(From, To);
        CountCycle();
    }
    // At speed 40 a value lasts 60 ticks, or one second; from speed 100 on, each frame draws a new
    // one.
    if (_accumulator * 60 >= 100 - std::min(std::abs(Speed), 100.f)) {
        _accumulator = 0;
        _hasRand = false;
    }
    return _prevRand;
}

void AutomateStepped::OnFirst() {
    // CancelAutoFire changes the pattern and so stands last, reached only if the pattern's own
    // trigger would come later than the steps begin. Its result limits the warning to cases where
    // there was a trigger to cancel.
    if (!AutoSyncTrigger || !_pattern || _pattern->TriggerDelay <= InitialDelay || !_pattern->CancelAutoFire()) return;
    Utilities::Warn(
        "BasePattern.TriggerAutoFire.TriggerDelay conflicts with Stepped Automator.AutoSyncTrigger.InitialDelay. "
        "Disabling controller's BasePattern.TriggerAutoFire setting. If you want to use TriggerAutoFire as the main "
        "trigger instead, turn off the Stepped Automator trigger",
        {&Object()});
}

std::optional<float> AutomateStepped::Step() {
    if (Steps.empty()) {
        Utilities::Warn("No steps have been set for " + Object().Name());
        return std::nullopt;
    }
    // Time runs fourfold to match the unit of Interval: an Interval of 2 is half a second.
    _accumulator += 4 * Clock::Dt();
    if (Behavior == ControlBehavior::SinglePass && _index == int(Steps.size()) - 1) {
        Finish();
    } else if (_index < 0 || _accumulator > std::abs(Interval)) {
        _index = NextIndex();
        _accumulator = 0;
        triggerCheck();
    }
    return Steps[size_t(_index)];
}

int AutomateStepped::NextIndex() {
    const int count = int(Steps.size());
    // A single value needs its own case, since the random offset below would have an empty range
    // and PingPong would step past the end.
    if (count == 1) return 0;
    if (Behavior == ControlBehavior::Randomized) {
        if (count == 2 || _index < 0) return engine::SharedRandom().Range(0, count);
        // An offset from 1 to count - 1 can't land on the same index: with four values, index 3
        // and offset 2 give 5 % 4 = 1. Two values are drawn freely above, as they would otherwise
        // merely alternate.
        return (_index + engine::SharedRandom().Range(1, count)) % count;
    }
    if (Behavior != ControlBehavior::PingPong) return (_index + 1) % count;
    // The direction turns at the ends, so three values run 0, 1, 2, 1, 0.
    if (_index == count - 1 || _index == 0) _isFwd = _index == 0;
    return _index + (_isFwd ? 1 : -1);
}

void AutomateStepped::triggerCheck() {
    if (AutoSyncTrigger) {
        _pattern->FireCommand = CommandType::AutomaticAutoHold;
        if (AutoSyncDuration != 0) _pattern->AutoHoldDuration = std::abs(AutoSyncDuration);
    }
    // Must follow the change of FireCommand above, because Finish may replace that command with
    // Automatic for the last trigger. The count is at least 1 here, so 0 passes match nothing.
    if (++_triggersPassed == std::abs(TriggerPasses)) Finish();
    _pattern->TriggerAutoFire = true;
}

void AutomateStepped::Finish() {
    if (AutoSyncTrigger && KeepFiringOnExit) _pattern->FireCommand = CommandType::Automatic;
    SetEnabled(false);
}

}   // namespace game::battle
