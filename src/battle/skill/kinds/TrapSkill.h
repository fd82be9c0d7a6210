#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Lays traps and puddles, with or without an enemy in sight. Their hits only hurt and give buffs, and they end when the
// skill is removed.
class TrapSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return CheckReleaseStateAndCD(); }
    void OnRemove() override;

protected:
    engine::Task<> Execute() override;
    void OnHit(CombatEntity& attacker, CombatEntity& target, float dmgAddition, ESkillCrit critType) override;
};

}   // namespace game::battle
