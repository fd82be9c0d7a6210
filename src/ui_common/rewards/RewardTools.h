#pragma once

#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardShow.h"

#include <string_view>
#include <vector>

namespace engine {
class UiComponent;
}

namespace game {

// Names, rolls, grants and draws rewards. A reward is an id with a count.
namespace RewardTools {

RewardType GetRewardTypeById(int id);
RewardShow GetRewardShowById(int id, int num);

// Rolls a bag so many times and sums up what came out. `reason` says in the statistics where it came from.
// `isAddReward` grants it as well. `pickedRows` gets the position of the row that each roll picked.
std::vector<RewardShow> GetRewardsByBagIDNew(int bagID, std::string_view reason = {}, int num = 1,
                                             bool isAddReward = false, std::vector<int>* pickedRows = nullptr);

// Returns every possible reward of a bag, once for each row that names it.
std::vector<RewardShow> GetAllPossibleReward(int bagID);

// Replaces random boxes by what they hold. A box out of a box stays closed; granting opens it.
void CalRandomItems(RewardMap& rewards);

std::vector<RewardShow> CommonItemDict2RewardShowList(RewardMap rewards, bool isCheckRandomItems = false);
RewardMap RewardShowList2CommonItemDict(const std::vector<RewardShow>& rewards);

void RewardShowSortBySortId(std::vector<RewardShow>& shows);

void ReceiveCommonItem(int id, std::string_view reason, int num);
void ReceiveCommonItemDict(const RewardMap& rewards, std::string_view reason);
// Whole heroes aren't granted from a list.
void ReceiveCommonItemDict(const std::vector<RewardShow>& rewards, std::string_view reason);

// Fills a reward cell; parts that the cell lacks are skipped. With `clickPop` a tap shows the reward's details.
void SetRewardLabel(engine::UiComponent& cell, const RewardShow& show, bool clickPop);

// Nothing in the game calls these yet.

// Rolls several bags at once, bag id to number of rolls.
RewardMap GetCommonItemDictByDropsNew(const RewardMap& drops);
// Adds the reward to the entries with its id, or to the end of the list.
std::vector<RewardShow> RewardShowsMerge(std::vector<RewardShow> shows, const RewardShow& rewardShow);

}   // namespace RewardTools

}   // namespace game
