#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Drops a pearl that gives an attribute to the first monster that touches it.
// TypeParams: [attribute, turns it lasts, then the amount as a parameter row about the owner].
class CreateDropItemSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
