#pragma once

#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <memory>
#include <vector>

namespace game::battle {

class BaseSkill;
class CombatEntity;

// Lets an effect hit for the skill that shows it: whoever its trigger touches in the first moments is hit once. A
// pirate's blast hits the monsters of both camps.
class ThrownBullet : public engine::Component {
public:
    float ColliderTime = 0.2f;   // seconds

    virtual void Init(std::shared_ptr<BaseSkill> skill);

    void OnPhysics() override;
    void OnDisabled() override { _bulletSkill.reset(); }
    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;

protected:
    void HitOnce(CombatEntity& target);

    std::shared_ptr<BaseSkill> _bulletSkill;   // often a next skill, which nobody else keeps
    std::vector<int> _hasHurtEntity;
    // Seconds since the first physics step after Init. A frame may last longer than ColliderTime.
    float _colliderTimer = 0;
};
AUTHORED(ThrownBullet, ColliderTime)

// An area that waits for DelayTime and then pulses: open for ColliderTime, closed for Interval. Each pulse hits
// everybody of the other camp once. Unlike a ThrownBullet, it works for captains too.
class DelayPeriodBullet : public ThrownBullet {
public:
    float DelayTime = 0, Interval = 0;   // seconds
    int Times = 1;

    void Init(std::shared_ptr<BaseSkill> skill) override;

    void OnPhysics() override;
    void OnTriggerEnter(engine::Collider& other) override;

private:
    engine::Ref<engine::Collider> _col;
    float _delayTimer = 0, _intervalTimer = 0;
    int _times = 0;
};
AUTHORED(DelayPeriodBullet, ColliderTime, DelayTime, Times, Interval)

}   // namespace game::battle
