#pragma once

#include "battle/skill/kinds/ChainSkill.h"

namespace game::battle {

// Jumps from enemy to enemy. The owner's BulletCatapultCount adds links, and CatapultDmgInc makes each one harder.
class ThunderSkill final : public ChainSkill {
public:
    using ChainSkill::ChainSkill;

protected:
    engine::Task<> Execute() override;
    void Strike(CombatEntity& target, int times) override;
};

}   // namespace game::battle
