#pragma once

#include "features/level/SettlementRules.h"

namespace game {

namespace battle {
class MainBattle;
}

// Sends the statistics of a finished auto-chess game: the player's result and every opponent's place and crew.
void AutoChessResultTA(battle::MainBattle& battle, const SettlementRules::AutoChessResult& result);

}   // namespace game
