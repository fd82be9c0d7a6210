#pragma once

#include "battle/flow/MainBattle.h"

namespace game::battle {

// A system that only the player's own battle has.
class MainBattleSystem : public SystemBase {
protected:
    MainBattle& Main() const { return static_cast<MainBattle&>(*Battle); }
};

}   // namespace game::battle
