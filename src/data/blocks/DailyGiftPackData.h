#pragma once

#include "data/record/DataBlock.h"

#include <cstdint>

namespace game {

// The daily, weekly and monthly gift packs, and the monthly rewards for buying some. Times are seconds since 1970.
class DailyGiftPackData : public DataBlock {
public:
    DailyGiftPackData();
    // When the packs were last renewed, by period: 2 day, 3 week, 4 month.
    Property<engine::OrderedMap<int, int64_t>> RefreshTimestampDict{this, "RefreshTimestampDict"};

    // The current month of rewards.
    Property<int> RewardProgressTimestamp{this, "RewardProgressTimestamp"};   // its start; 0: none yet
    Property<int> RewardCount{this, "RewardCount"};                           // taken
    Property<int> RechargeDay{this, "RechargeDay"};                           // days with a purchase
    Property<int> RechargeTimestamp{this, "RechargeTimestamp"};               // of the purchase that counted last
    Property<int> RewardProgressLoop{this, "RewardProgressLoop"};             // which rewards

    void SetRefreshTimestamp(int id, int64_t timestamp) { RefreshTimestampDict.Edit().Set(id, timestamp); }
    int64_t GetRefreshTimestamp(int id) const { return RefreshTimestampDict->Get(id); }
};

}   // namespace game
