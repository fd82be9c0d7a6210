#pragma once

#include "battle/skill/kinds/SummonSkill.h"

namespace game::battle {

// A captain turns the rearmost monster of his camp into a stronger one.
// TypeParams: [monster, share of the old one's life in 1/10,000]. The captain's MaxHP is added to that.
class SummonJackCaptain final : public SummonSkill {
public:
    SummonJackCaptain(const SkillCfg& config, CombatEntity& owner);

    bool CanRelease() override;
    void OnRemove() override;

protected:
    void DoSummon() override;

private:
    MonsterEntity* GetEndTarget() const;
    void CaptainSkillCheck(const MonsterEntity* monster);

    engine::Subscription _monsterBorn, _monsterDead;
};

}   // namespace game::battle
