#pragma once

#include "battle/entity/BaseComponent.h"

namespace game {
struct HeroData;
}

namespace game::battle {

// Brings what a hero or captain has outside the battle, from levels, bonds and research, into his attributes.
class PeripheryComponent final : public BaseComponent {
public:
    void AddPeriphery2AttrComponent(const HeroData& hero);
};

}   // namespace game::battle
