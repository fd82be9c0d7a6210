#pragma once

#include "data/items/RewardShow.h"
#include "engine/core/Task.h"
#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"
#include "ui_common/rewards/DropBag.h"

#include <functional>
#include <string>
#include <string_view>
#include <utility>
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

// A short text that floats over everything else.
struct Tip {
    std::string Content = {};
    std::string LanguageId = {};   // where the content comes from, if it is a text of the language table
    float Time = 0;                // seconds; 0 is 2
    std::function<void()> Callback = {};
    bool IsReward = false;
};

// Shows what the player received, what he lacks, and short tips.
namespace SimTools {

// Shows a reward and grants it in the same step. Gives what the window lists.
std::vector<RewardShow> ShowReward(ShowRewardStruct show, std::string_view reason);
// The same, over once the player has closed the window.
engine::Task<> ShowRewardAsync(ShowRewardStruct show, std::string reason);

// What a reward map shows once its random boxes are open. Things that stack have one entry.
std::vector<RewardShow> GetRandomizedReward(const RewardMap& rewardDic, bool isMerge);

void ShowStringTipHud(Tip tip);
void ShowStringTipHud(std::string_view key);   // of the language table
void ShowRewardTips(std::vector<std::string> tips);

// How much of a cost the player can pay, and how much he lacks.
std::pair<int, int> SubResCheck(const ItemsStruct& cost);
std::pair<std::vector<ItemsStruct>, std::vector<ItemsStruct>> SubResListCheck(const std::vector<ItemsStruct>& costs);

// Names in the package Common, by quality.
std::string GetFloorQualityBgIcon(int quality);
std::string GetCircleQualityBgIcon(int quality);
std::string_view GetQualityTextColor(int quality);
std::string GetQualityKey(int quality);

struct ChapterLevel {
    int Chapter = 1, Level = 1;
};
ChapterLevel GetBoxChapterLevel(int level);   // of a main level's id

}   // namespace SimTools

}   // namespace game
