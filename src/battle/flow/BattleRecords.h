#pragma once

#include "battle/core/BattleDefine.h"

// What a ladder battle leaves behind: trophies, statistics and an entry in the battle log.
namespace game::battle {

class MainBattle;

// Stores the trophy change as pending in the player record, and returns it. The city's animation applies it later.
int CupSettlement(EBattleState state, int opponentCup);

// Applies them at once, if the animation was interrupted or has not been shown yet.
void ApplyPendingCups();

void TABattle(MainBattle& battle, EBattleState state);
void TATurn(MainBattle& battle);
void UpdateCombatRecords(MainBattle& battle, EBattleState state);

}   // namespace game::battle
