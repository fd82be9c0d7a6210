#pragma once

#include <functional>

namespace game {

// What rewards need of features that stand above them. Each feature fills in its part when it registers; what nobody
// has filled in is skipped with a log line.
struct RewardHooks {
    static RewardHooks& Ins();

    std::function<bool(int itemId)> IsChipAvailable;   // chips of a hero that the player owns or may get
    std::function<void(int heroId)> CreateHero;        // one more in the roster
    std::function<void(int chestId)> CreateTreasureChest;
    std::function<bool()> IsTreasureChestFull;
};

}   // namespace game
