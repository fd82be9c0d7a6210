#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Gives its targets a buff at once, with no animation. TypeParams: [buff].
class AddBuffSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
