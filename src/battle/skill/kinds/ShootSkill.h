#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Fires its bullet group whenever the cool-down allows, without looking for a target.
class ShootSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override;

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
