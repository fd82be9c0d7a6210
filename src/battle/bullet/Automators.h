#pragma once

#include "battle/bullet/BulletTools.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <vector>

namespace game::battle {

class SpreadPattern;

ENUM(ControlType, ExitPointOffset, Pitch, SpreadDegrees, SpreadRadius, CenterRotation, SpreadY, SpreadX, ParentRotation)
ENUM(ControlBehavior, SinglePass, Continuous, PingPong, Randomized)

// Drives one setting of the pattern on its object over time. When it is done, it switches itself off; a reused group
// doesn't restart it.
class AutomateBase : public engine::Component {
public:
    void OnCreated() override;
    void OnFrame() override;

    ControlType Destination = ControlType::ExitPointOffset;
    ControlBehavior Behavior = ControlBehavior::SinglePass;
    int InitialDelay = 0;   // ticks

protected:
    virtual std::optional<float> Step() = 0;   // returns the setting's value for this frame

    SpreadPattern* _pattern = nullptr;

private:
    float& Setting() const;

    Timer _delay;
};

// Moves the setting between From and To.
class AutomateLinear : public AutomateBase {
public:
    float From = 0, To = 0;
    float Speed = 0;   // units a second; for Randomized, a value lasts 100 − Speed ticks
    bool Ease = false;
    engine::Curve Curve;
    int TotalCycles = 0;   // 0: endless

protected:
    std::optional<float> Step() override;

private:
    float Between(float share) const;
    bool CountCycle();   // returns true after the last
    float Continuous(float progress);
    float PingPong(float progress);
    float Randomized();

    float _accumulator = 0, _currentPing = 0, _prevRand = 0;
    int _totalCycles = 0;
    bool _isRev = false, _hasRand = false;
};
AUTHORED(AutomateLinear, Destination, Behavior, InitialDelay, From, To, Speed, Ease, Curve, TotalCycles)

// Walks through a list of values, and triggers the pattern's automatic fire at each.
class AutomateStepped : public AutomateBase {
public:
    void OnFirst() override;

    float Interval = 0;   // quarters of a second
    std::vector<float> Steps;
    bool AutoSyncTrigger = false;   // each step fires one burst
    float AutoSyncDuration = 0;     // ticks of such a burst; 0 leaves the pattern's own
    int TriggerPasses = 0;          // it ends after this many steps; 0: never
    bool KeepFiringOnExit = false;

protected:
    std::optional<float> Step() override;

private:
    int NextIndex();
    void triggerCheck();
    void Finish();

    float _accumulator = 0;
    int _index = -1, _triggersPassed = 0;
    bool _isFwd = true;
};
AUTHORED(AutomateStepped, Destination, Behavior, InitialDelay, Interval, Steps, AutoSyncTrigger, AutoSyncDuration,
         TriggerPasses, KeepFiringOnExit)

}   // namespace game::battle
