#pragma once

#include "data/items/RewardShow.h"
#include "engine/core/Task.h"
#include "engine/math/Vector.h"
#include "ui_common/rewards/DropBag.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

enum class ShowRewardType { PopWin, FlyAnim };

// What a feature gives: RewardDic may hold random boxes, which are opened first.
struct ShowRewardStruct {
    ShowRewardType Type = ShowRewardType::PopWin;
    RewardMap RewardDic = {};
    bool IsAddRwd = true;                  // false: only shown, the caller grants
    std::function<void()> Callback = {};   // once the player has closed the window
    bool IsMerge = false;                  // one entry for each id, also for things that don't stack

    // Of flights: one start for each entry of RewardDic, in units of the UI's root.
    std::vector<engine::Vector2> PosList = {};
    bool IsFly = true;
    bool IsUpSpring = false;
};

namespace SimTools {

// Shows a reward and grants it in the same step. Gives what the window lists.
std::vector<RewardShow> ShowReward(ShowRewardStruct show, std::string_view reason);
// The same, over once the player has closed the window.
engine::Task<> ShowRewardAsync(ShowRewardStruct show, std::string reason);

// What a reward map shows once its random boxes are open. Things that stack have one entry.
std::vector<RewardShow> GetRandomizedReward(const RewardMap& rewardDic, bool isMerge);

}   // namespace SimTools

}   // namespace game
