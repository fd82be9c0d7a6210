#pragma once

#include "battle/skill/kinds/SummonSkill.h"

namespace game::battle {

// Makes monsters around its owner. A monster passes its strength and its place on the path on to them.
// TypeParams: [monster, count, spread (above 0 also throws them), share of life in 1/10,000, 1 to keep the wounds].
// The last two may be left out.
class SummonWaveSkill final : public SummonSkill {
public:
    using SummonSkill::SummonSkill;

protected:
    void DoSummon() override;

private:
    engine::RecycledVector<engine::Vector3> GetBirthPoints(int count);
    MonsterEntity& Split(MonsterEntity& parent, engine::Vector3 point, float hpRate);
};

}   // namespace game::battle
