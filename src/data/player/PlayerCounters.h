#pragma once

#include "engine/core/collection/OrderedMap.h"

namespace game {

// The lifetime counters of the player record that are kept by kind. Reading an unknown kind adds it with 0. Where
// noted, kind 0 returns the sum of all kinds.
//
// Part of PlayerManager.
class PlayerCounters {
    using Counts = engine::OrderedMap<int, int>;

public:
    int GetGiftTimes(int giftId);
    int GetActivityStartTime(int actType) const;   // in seconds; 0: not started

    // Sets a count and returns it.
    int UpdateGiftTimes(int giftId, int num);

    // These add to a count, saturating at the largest int, and return the sum.
    int UpdateGetItmesNum(int id, int add);
    int UpdateCostItmesNum(int id, int add);
    int UpdateOpenTreasureBox(int id, int add);
    int UpdateHeroUpgradeTimes(int type, int times);
    int UpdateDailyRechage(int amount);   // in hundredths of the price; the sum of today

    // Composed fruits by their ids; they are counted by quality, and so are heroes.
    void UpdateFruitComposeTimes(const Counts& result);

    void UpdateOldGift(int giftID);

    // Nothing in the game calls these yet.
    int GetExchangeTimes(int exId);
    int GetAcquiredItemsNum(int id);
    int GetCostItemsNum(int id);
    int GetCollectTimes(int id);       // 0: all
    int GetOpenTreasureBox(int id);    // 0: all
    int GetHeroUpgradeTimes(int id);   // by camp; 0: all
    int GetPayAdTimes(int type);
    int UpdatePayAdTimes(int type, int num);
    int UpdateExchangeTimes(int exId, int num);
    int SetActivityStartTime(int actType, int time = -1);   // −1: now
    int UpdatePetUpgradeTimes(int type);                    // adds one
    void UpdateHeroComposeTimes(const Counts& result);
};

}   // namespace game
