#pragma once

#include "battle/skill/kinds/SummonSkill.h"

namespace game::battle {

// Marks points of its placement area one after the other, and a second later lands a random monster on each.
// TypeParams: how many points for each group. The second group draws from the elites, the others from ordinary rows.
class DragonSummon1 final : public SummonSkill {
public:
    using SummonSkill::SummonSkill;

    bool CanRelease() override { return CollisionSkill::CanRelease(); }

protected:
    void DoSummon() override;
    void AfterSummon() override;

private:
    engine::Task<> MarkPoints();
    engine::Task<> Land(EntityType type, engine::Vector3 point);
};

}   // namespace game::battle
