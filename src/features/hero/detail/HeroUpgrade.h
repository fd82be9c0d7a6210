#pragma once

#include "framework/define/ItemsStruct.h"

#include <vector>

namespace game {

struct HeroData;

// Levels up heroes and captains. Each function checks the price, and shows the reason if it can't raise the level.
namespace HeroUpgrade {

// Raises the level by one, and returns whether it has risen.
bool Train(HeroData& hero);

// A captain gets one skill point with each level. Returns how many of them he has spent.
int GetSpentPoints(HeroData& captain);

// Nothing in the game calls these yet.

// The highest level that the player can pay for now, and the price of all levels up to it.
struct Climb {
    int Level = 0;
    std::vector<ItemsStruct> Cost = {};
};
Climb GetUpgradeToMaxLvCost(const HeroData& hero);
// Raises the level that far, and returns whether it has risen.
bool OneKeyTrain(HeroData& hero);

}   // namespace HeroUpgrade

}   // namespace game
