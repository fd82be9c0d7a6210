#pragma once

#include "battle/core/Combatant.h"
#include "battle/entity/BaseComponent.h"

#include <optional>

namespace game::battle {

class BattleContext;

// Brings what a hero or captain has outside the battle, from levels, bonds and research, into his attributes.
class PeripheryComponent final : public BaseComponent {
public:
    // What a hero of that side's crew brings; nullopt for an unknown side.
    static std::optional<AttributeValues> FindAttributes(BattleContext& context, int ownerInsID, const HeroData& hero);

    void AddPeriphery2AttrComponent(const HeroData& hero);
};

}   // namespace game::battle
