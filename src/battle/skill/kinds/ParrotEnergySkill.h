#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Gives its owner one copy of a buff for each point of his side's parrot energy. TypeParams: [buff].
class ParrotEnergySkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
};

}   // namespace game::battle
