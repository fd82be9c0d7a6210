#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardShow.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

enum class ShowRewardType { PopWin, FlyAnim };

// The rewards to show. RewardDic may hold random boxes, which are opened first.
struct ShowRewardStruct {
    ShowRewardType Type = ShowRewardType::PopWin;
    RewardMap RewardDic = {};
    bool IsAddRwd = true;                     // false: only shown, the caller grants
    engine::Callback<void()> Callback = {};   // once the player has closed the window
    bool IsMerge = false;                     // one entry for each id, also for things that don't stack

    // Of flights: one start for each entry of RewardDic, in units of the UI's root.
    std::vector<engine::Vector2> PosList = {};
    bool IsFly = true;
    bool IsUpSpring = false;
};

namespace SimTools {

// Rewards fly, unless RewardPopTable.csv lists the package and the part that the player has tapped.
ShowRewardType GetShowRewardType(std::string_view pkgName, std::string_view key);

// Grants a reward and shows it. Returns what the window lists. New heroes are presented over the window; with
// `isAlwaysShown` also those that the player has seen before.
std::vector<RewardShow> ShowReward(ShowRewardStruct show, std::string_view reason, bool isAlwaysShown = false);
// The same, but it ends when the player has closed the window, and presents the heroes then.
engine::Task<> ShowRewardAsync(ShowRewardStruct show, std::string reason, bool isAlwaysShown = false);
void ShowSeniorReward(const std::vector<RewardShow>& resList, bool isAlwaysShown);

// Returns the entries of a reward map after opening its random boxes. Stackable items have one entry.
std::vector<RewardShow> GetRandomizedReward(const RewardMap& rewardDic, bool isMerge);

}   // namespace SimTools

}   // namespace game
