#pragma once

#include "battle/core/BattleDefine.h"

namespace game {

// Starts the battle that a search has led to: takes the tickets if the player has them, counts the battle, fixes how
// the opponent is shown and loads the scene.
void EnterLevelChallenge(battle::CombatType combatType);

// Sets battle::ShownOpponent to the server's opponent, or else to a made-up one with about the player's trophies.
void SetRandomOpponentInfo();

}   // namespace game
