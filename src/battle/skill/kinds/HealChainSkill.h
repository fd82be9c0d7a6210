#pragma once

#include "battle/skill/kinds/ChainSkill.h"

namespace game::battle {

// Strikes its owner, then jumps from ally to ally. The buffs of its hits do the healing.
class HealChainSkill final : public ChainSkill {
public:
    using ChainSkill::ChainSkill;

protected:
    engine::Task<> Execute() override;
    void Strike(CombatEntity& target, int times) override;
};

}   // namespace game::battle
