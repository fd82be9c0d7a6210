#pragma once

#include "battle/skill/CollisionSkill.h"

#include <optional>

namespace game::battle {

// Prepares and fires its beam twice in each cast. Each hit on a target that has SkillDmgInc makes the later ones 10%
// harder.
class LaserSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    engine::Task<> DoSkill(EntityRef target) override;
    void OnDead(CombatEntity& target) override;   // stops the second firing if the beam was on this target
    engine::CancelSource& CancelHandler();

    std::optional<engine::Vector3> SkillPosition;   // where the first target stood when the cast began

protected:
    void OnAfterHit(CombatEntity& attacker, CombatEntity& target) override;

private:
    engine::CancelSource _cancelHandler;
};

}   // namespace game::battle
