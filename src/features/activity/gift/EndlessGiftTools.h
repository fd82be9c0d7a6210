#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "framework/define/SystemDefine.h"

namespace game {

// The rules of the chain of gifts. The player takes them one after the other, and each moves him on to the next.
namespace EndlessGiftTools {

int GetGiftEndlessStall();   // his place in the chain, from 1
void AddGiftEndlessStall();
bool CheckCanBuy(int id, bool hasHud);   // `hasHud`: shows a tip if earlier gifts must be taken first
BtnState CheckEndlessGiftBtnState();

// How often he has taken each gift of a round.
engine::OrderedMap<int, int> GetGiftTimes(int round);

}   // namespace EndlessGiftTools

}   // namespace game
