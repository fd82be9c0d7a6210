#pragma once

#include "data/record/DataBlock.h"

#include <vector>

namespace game {

// The pass of the ladder's season.
class ArenaSeasonPassData : public DataBlock {
public:
    ArenaSeasonPassData();
    Property<int> ActiveCenterId{this, "ActiveCenterId"};   // an ArenaSeasonCfg row
    Property<int> MoneyBuyTimes{this, "MoneyBuyTimes"};     // levels bought for real money
    Property<int> TodayExpNum{this, "TodayExpNum"};
    Property<int> SeasonCurLv{this, "SeasonCurLv", 1};
    Property<int> SeasonFull{this, "SeasonFull"};        // 1: past the last level
    Property<std::vector<int>> AllBuy{this, "AllBuy"};   // tiers
    // Tiers whose reward was taken, by level.
    Property<engine::OrderedMap<int, std::vector<int>>> AllReceiveRewards{this, "AllReceiveRewards"};

    void ResetData();
    // Begins again when it is another season, or goes on where the player was when that season last closed.
    void CheckSeasonUpdate(int curSeasonId);
    // Takes what is left of the experience that a season gave.
    static void ResetActivityItem(int activityId);

private:
    void PutAside();
    void TakeBack();
};

}   // namespace game
