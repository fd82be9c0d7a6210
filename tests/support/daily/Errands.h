#pragma once

#include "support/daily/Screen.h"

#include <string_view>

class DailyPlayer;

// Claims whatever is free, with or without a red dot, and spends what the player has. Starts and ends in the harbour.
void RunErrands(DailyPlayer& player);

// One errand for each feature. It starts in the harbour, does nothing while its feature is locked, and may leave its
// windows open.
namespace errands {

// In Claims.cpp.
void OpenChests(DailyPlayer& player);
void ReadMail(DailyPlayer& player);
void CheckIn(DailyPlayer& player);
void CollectIdleRewards(DailyPlayer& player);
void Patrol(DailyPlayer& player);
void ClaimRankRewards(DailyPlayer& player);
void ClaimDailyTasks(DailyPlayer& player);
void ClaimFirstWeek(DailyPlayer& player);
void ClaimFreeGifts(DailyPlayer& player);
void ClaimSeasonPass(DailyPlayer& player);
void VisitFestival(DailyPlayer& player);
void EmptyBag(DailyPlayer& player);

// In Spending.cpp.
void GoShopping(DailyPlayer& player);
void LearnTechnologies(DailyPlayer& player);
void TendCrew(DailyPlayer& player);

// In Paying.cpp.
void WatchDailyVideo(DailyPlayer& player);   // the shop's first for diamonds, once he has taken the free ones
void BuyDiamonds(DailyPlayer& player);       // the smallest pack, in the practice store; a free player never does

int Held(int itemId);
// Presses the parts below `path` that pass the test, until none is left.
void PressAll(DailyPlayer& player, std::string_view path, const screen::PartTest& test);

}   // namespace errands
