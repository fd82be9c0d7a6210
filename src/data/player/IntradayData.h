#pragma once

#include "data/record/DataBlock.h"

namespace game {

// The values of the player's lifetime counters at the start of the day. Today's count is the counter in PlayerDB minus
// the number here.
class IntradayData : public DataBlock {
    using Counts = engine::OrderedMap<int, int>;

public:
    IntradayData();
    Property<int> Recharge{this, "Recharge"};
    Property<int> DailyChallengeTimes{this, "DailyChallengeTimes"};
    Property<int> PatrolTimes{this, "PatrolTimes"};
    Property<int> HeroCombineTimes{this, "HeroCombineTimes"};
    Property<int> GetMainLevelBoxTimes{this, "GetMainLevelBoxTimes"};   // counts nothing
    Property<int> WatchAdvertisementTimes{this, "WatchAdvertisementTimes"};
    Property<int> LoginDays{this, "LoginDays"};   // without today
    Property<int> KillMonsterNum{this, "KillMonsterNum"};
    Property<int> BuyShopGoodsTimes{this, "BuyShopGoodsTimes"};
    Property<int> CompleteTimes{this, "CompleteTimes"};
    Property<int> TalentCount{this, "TalentCount"};   // unlocked technologies
    Property<Counts> GetItemsNum{this, "GetItemsNum"};
    Property<Counts> OpenTreasureBoxTimes{this, "OpenTreasureBoxTimes"};
    Property<Counts> HeroUpgradeTimes{this, "HeroUpgradeTimes"};
    Property<Counts> CostItemsNum{this, "CostItemsNum"};
    Property<Counts> FruitComposeTimes{this, "FruitComposeTimes"};
    Property<Counts> HeroComposeTimes{this, "HeroComposeTimes"};

    // A new day begins. The record already counts today's login.
    void ResetData();
};

}   // namespace game
