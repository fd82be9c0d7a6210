#pragma once

#include <string_view>

namespace game {

// A manager's position in the order.
struct ManagerPriority {
    std::string_view Manager;
    int Value;
};

// All managers that live outside of battles. They are created in the order of this list, and some of them do work in
// their constructors. Then they are initialised and called by priority, the smallest first.
inline constexpr ManagerPriority ManagerPriorities[] = {
    {"SimCacheManager", 3},
    {"DataManager", 2},
    {"GuideManager", 13},
    {"LanguageManager", 8},
    {"RedDotManager", 38},
    {"PlayerManager", 4},
    {"SettingManager", 7},
    {"SoundManager", 11},
    {"StoryManager", 14},
    {"TaskManager", 17},
    {"SimDataManager", 15},
    {"DailyChallengeManager", 3},
    {"PastWarsManager", 19},
    {"ShopManager", 6},
    {"PiggyBankManager", 22},
    {"TimeManager", 35},
    {"PeripheryAttrManager", 12},
    {"HeroSystemManager", 0},
    {"HeroRoleManager", 24},
    {"MailManager", 25},
    {"OperationActivityManager", 21},
    {"PvPManager", 27},
    {"DivineTreeManager", 28},
    {"TreasureChestManager", 29},
    {"SeasonManager", 33},
    {"ArenaSeasonPassManager", 34},
    {"ChessManager", 31},
    {"MatchDataManager", 37},
    {"OrderManager", 5},
    {"GiftPackPushManager", 9},
    {"FuncPushManager", 10},
    {"SystemUnlockManager", 16},
};

// Returns the index in the list, or −1.
constexpr int FindManager(std::string_view name) {
    int place = 0;
    for (const ManagerPriority& each : ManagerPriorities) {
        if (each.Manager == name) return place;
        ++place;
    }
    return -1;
}

}   // namespace game
