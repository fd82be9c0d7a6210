#pragma once

#include "battle/skill/kinds/SummonSkill.h"

namespace game::battle {

// A monster calls a helper to its placement area. TypeParams: [monster, unused].
class DragonSummon2 final : public SummonSkill {
public:
    using SummonSkill::SummonSkill;

protected:
    void DoSummon() override;
    void AfterSummon() override { DoReleaseEffect(); }
};

}   // namespace game::battle
