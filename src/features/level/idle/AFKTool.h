#pragma once

#include "ui_common/rewards/DropBag.h"

namespace game {

struct XLevelCfg;

// The rules of idle rewards. Each full interval since the last collection is one roll of the level's idle bag, up to a
// limit. The bag's rows make the rewards grow with the player's rank.
namespace AFKTool {

// Settings from Global.csv, in seconds.
int RewardInterval();
int AccumulatedLimit();
int AdTime();    // the idle time whose rewards one video gives
int RedTime();   // the idle time at which the red dot appears

// The level whose bags are used for idle rewards and patrols: the last one passed, or the first.
const XLevelCfg& RewardLevel();

int ElapsedSeconds();   // since the last collection
// The number of rolls that a collection would give now.
int GetUnits(bool isAd);

struct BaseReward {
    int Gold = 0, Exp = 0;
};
BaseReward GetCurBaseReward();   // of one roll

// Rolls again at each call.
RewardMap GetAFkRewards(bool isAd);
// Grants and shows the rewards, and closes the idle window. A collection for a video doesn't restart the period.
void CollectAFKRewards(bool isAd);

bool AFKReddot();

// Nothing in the game calls these yet.
int GetGoldByTimes(int hours);   // of so many hours

}   // namespace AFKTool

}   // namespace game
