#pragma once

#include "framework/define/ItemsStruct.h"

#include <vector>

namespace game {

struct HeroData;

// Levels up heroes and captains. Prices are checked when they are paid, and a refusal is explained to the player.
namespace HeroUpgrade {

// The price of going from this level to the next. Empty at the highest level.
std::vector<ItemsStruct> GetUpgradeCost(const HeroData& hero, int level);

// The highest level that the player can pay for now, and the price of all levels up to it.
struct Climb {
    int Level = 0;
    std::vector<ItemsStruct> Cost = {};
};
Climb GetUpgradeToMaxLvCost(const HeroData& hero);

// These return whether the level rose: by one, or as far as the player's items reach.
bool Train(HeroData& hero);
bool OneKeyTrain(HeroData& hero);

// A captain earns one skill point with each level. This is how many of them are in his skills.
int GetSpentPoints(HeroData& captain);

}   // namespace HeroUpgrade

}   // namespace game
