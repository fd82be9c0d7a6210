#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Lifts an effect above its owner, lets it hover, and sends it to the first target, whom it hits on arrival.
// SkillEffect: [a flying effect].
class ProjectileSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
    void DoSkillEffect() override {}
};

}   // namespace game::battle
