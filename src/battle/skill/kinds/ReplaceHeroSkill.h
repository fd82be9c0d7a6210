#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Turns each of its target pirates into another one of the same star, who is locked for 1.6 s while he lands.
class ReplaceHeroSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return CheckReleaseStateAndCD(); }

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
