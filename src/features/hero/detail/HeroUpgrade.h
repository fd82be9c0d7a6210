#pragma once

#include "framework/define/ItemsStruct.h"

#include <vector>

namespace game {

struct HeroData;

// Levels up heroes and captains. Each function checks the price, and shows the reason if it can't raise the level.
namespace HeroUpgrade {

// The price of going from this level to the next. Empty at the highest level.
std::vector<ItemsStruct> GetUpgradeCost(const HeroData& hero, int level);

// The highest level that the player can pay for now, and the price of all levels up to it.
struct Climb {
    int Level = 0;
    std::vector<ItemsStruct> Cost = {};
};
Climb GetUpgradeToMaxLvCost(const HeroData& hero);

// These raise the level by one, or as far as the player can pay, and return whether it has risen.
bool Train(HeroData& hero);
bool OneKeyTrain(HeroData& hero);

// A captain gets one skill point with each level. Returns how many of them he has spent.
int GetSpentPoints(HeroData& captain);

}   // namespace HeroUpgrade

}   // namespace game
