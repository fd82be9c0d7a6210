#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Strikes all the targets that its filter selects at once, without a shot or a sound. It is cast whether or not there
// are any, and doesn't wait for its animation.
class SelectSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return CheckReleaseStateAndCD(); }

protected:
    engine::Task<> Execute() override;
    engine::Task<> Prepare() override { return DoAccumulationAsyncAction(true); }
    void PlayAttackAnimation() override;
    int GetAnimationRestMs() const override { return 0; }
    void OnAfterHit(CombatEntity& attacker, CombatEntity&) override { CountHit(attacker); }
    bool IsLethal(const CombatEntity& target, int damage) const override;
    void CheckAddBuff(CombatEntity* target) override;
};

}   // namespace game::battle
