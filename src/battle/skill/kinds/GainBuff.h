#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// A mark among a pirate's skills: the cells next to his give the first buff of BuffId to whoever stands on them, and
// show the first SkillEffect.
class GainBuff final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return false; }
};

}   // namespace game::battle
