#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Strikes the one target of the cast, without a shot.
class AssignTargetSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
