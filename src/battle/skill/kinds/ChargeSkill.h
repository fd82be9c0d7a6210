#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// A monster winds up for a rush, and marches on after at most as long as a boss stands. The skill itself moves nobody;
// a buff on the owner gives the speed.
class ChargeSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
