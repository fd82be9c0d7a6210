/*
 * Holds the shared display that shows nothing and a surrender banner that ends without waiting.
 */
#include "battle/core/BattleDisplay.h"

namespace game::battle {

BattleDisplay& BattleDisplay::Nothing() {
    static BattleDisplay nothing;
    return nothing;
}

engine::Task<> BattleDisplay::ShowSurrenderBanner(ECamp) { co_return; }

}   // namespace game::battle
