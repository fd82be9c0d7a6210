#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Gives buffs to the other camp's pirates in a circle of AttRange around its owner. TypeParams: [buffs…].
class AreaBuff final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
