#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Fires its bullet group at a living target, and looks for another if the one it chose has died.
class TargetSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;

private:
    bool HasLivingTarget() const;
};

}   // namespace game::battle
