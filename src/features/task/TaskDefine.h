#pragma once

#include "engine/core/value/Enum.h"

#include "framework/define/SystemDefine.h"

#include <array>
#include <string>
#include <vector>

namespace game {

// What a task counts: TaskCfg::MissionType. P0 and P1 are the numbers of its Paragram.
ENUM(TaskType,
     Level = 3,                     // pass main level P0
     LevelLayer = 4,                // reach layer P1 of main level P0
     HeroUpgrade = 5,               // have a hero of camp P0 (0: any) at level P1
     GetItems = 6,                  // gain P1 of item P0
     PowerUpgrade = 7,              // unlock P0 technologies
     Challenge = 8,                 // fight P0 battles to their end
     BuyShopGoods = 11,             // buy P0 daily goods
     OpenTreasureBox = 12,          // open P0 hero boxes of kind P1 (0: any; 201: kinds 107 and 108)
     GoldCost = 14,                 // spend P0 gold
     DiamondCost = 15,              // spend P0 diamonds
     KillMonster = 16,              // kill P0 monsters
     Login = 17,                    // log in on P0 days
     ConsumeTicket = 18,            // spend P0 tickets
     WatchAdvertisement = 19,       // watch P0 videos
     HeroUpgradeTimes = 21,         // level up heroes of camp P1 (0: any) P0 times
     DailyChallenge = 25,           // start P0 daily challenges
     PastWars = 32,                 // win stage P1 of past war P0
     Recharge = 36,                 // pay P0 cents
     AllPeriodTask = 37,            // complete all other daily (P0 is 1) or weekly tasks
     CumulativeRechargeDays = 38,   // pay at least P0 cents (0: anything) on each of P1 days
     Patrol = 39,                   // start P0 patrols
     CumulativeHeroLevel = 40,      // have P0 heroes whose levels add up to P1
     ActivateTree = 41,             // have P0 divine trees with P1 active skills
     FruitAttach = 42,              // have P0 fruits of quality P1 or better on the trees
     FruitCompose = 43,             // compose P0 fruits of quality P1 (0: any)
     HeroCompose = 44,              // compose P0 heroes of quality P1 (0: any)
     HeroCombine = 45)              // merge pirates P0 times in battles

// What a new task has counted already: TaskCfg::RefreshType. Any other number means AllTime.
enum class TaskInitType { AllTime = 1, Start, Intraday };

// Skip: still to do, and its button leads to where it can be done. Completed: the reward is due. Receive: it was taken.
enum class TaskState { Skip = 1, Completed, Receive };

struct TaskRewardItem {
    int Id = 0, Num = 0, Quality = 0;
    std::string Icon = {};
};

// A task as the windows show it.
struct TaskItem {
    int TaskId = 0;
    bool IsUnlock = true;   // the feature that it needs is open
    std::string Title = {};
    std::array<int, 2> Progress = {};   // done and target
    TaskState State = TaskState::Skip;
    std::vector<TaskRewardItem> RewardList = {};
};

// A chest that opens once the player has earned enough points. The points are not used up.
struct TaskBox {
    int Activity = 0;         // the points that it needs
    int Drop = 0;             // its bag
    bool ShowsItem = false;   // the bag's first item is shown in place of a chest
};

}   // namespace game
