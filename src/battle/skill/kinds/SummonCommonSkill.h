#pragma once

#include "battle/skill/kinds/SummonSkill.h"

namespace game::battle {

// Makes monsters at its owner or in a placement area. Those of a monster go on along the path from where it is.
// TypeParams: [monster, count, above 0 to throw them there].
class SummonCommonSkill final : public SummonSkill {
public:
    using SummonSkill::SummonSkill;

protected:
    void DoSummon() override;
};

}   // namespace game::battle
