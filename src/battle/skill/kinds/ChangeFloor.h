#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Only a mark among a monster's passive skills: the path tiles that it steps on read its row and take on a buff.
// TypeParams: [turns, buff, race or 0].
class ChangeFloor final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return false; }
};

}   // namespace game::battle
