/*
 * Hands out the single shared set of hooks, held in a PerRun.
 */
#include "battle/core/BattleHooks.h"

#include "engine/core/PerRun.h"

namespace game::battle {

BattleHooks& BattleHooks::Ins() {
    static engine::PerRun<BattleHooks> hooks;
    return *hooks;
}

}   // namespace game::battle
