#pragma once

#include "engine/core/task/Task.h"
#include "engine/scene/Component.h"

#include <memory>

namespace game {
struct EffectCfg;
}

namespace game::battle {

class BaseSkill;

// The marker that shows where a cast will land. Its skill destroys the marker's object when the skill ends.
class SkillWarning : public engine::Component {
public:
    virtual void Show(BaseSkill& skill) = 0;
    virtual void Hide() = 0;
};

// What skills ask of the bullets; ShootManager implements it. Shots report back through the skill's OnCollisionEnter,
// OnCollisionLeave, SetAttackSameTargetTimes, CheckNextSkill and OnShootFinished.
class Shooter {
public:
    virtual ~Shooter() = default;

    // Fires the skill's bullet group. Completes once the pattern has started, after the skill's shot delay.
    virtual engine::Task<> Shoot(std::shared_ptr<BaseSkill> skill) = 0;
    // Returns a new, hidden marker made from the effect's template, or null if that is missing.
    virtual SkillWarning* CreateWarning(const EffectCfg& effect) = 0;
    // An effect is about to play for the skill. If its object can hit, as a ThrownBullet does, it hits for that skill.
    virtual void BindEffect(engine::Node& effectObject, std::shared_ptr<BaseSkill> skill) = 0;
};

}   // namespace game::battle
