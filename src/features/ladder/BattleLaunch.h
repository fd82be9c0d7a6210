#pragma once

#include "battle/core/BattleDefine.h"

namespace game {

// Starts the battle after a search: takes the tickets if the player has them, counts the battle, chooses the opponent's
// name and picture and loads the scene.
void EnterLevelChallenge(battle::CombatType combatType);

// Sets battle::ShownOpponent to the server's opponent. Without one, it invents one with about the player's trophies.
void SetRandomOpponentInfo();

}   // namespace game
