#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"
#include "engine/core/Record.h"

#include <cstdint>
#include <vector>

namespace game {

// The daily, weekly and monthly gift packs, and the monthly rewards for buying some. Times are seconds since 1970.
class DailyGiftPackData : public DataBlock {
public:
    DailyGiftPackData() : DataBlock(DBNameConfig::DailyGiftPackDBName) {}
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

// Gift packs that are offered for a limited time. GiftPackPushManager owns the rules.
class GiftPackPushData : public DataBlock {
public:
    GiftPackPushData() : DataBlock(DBNameConfig::GifPackPushDBName) {}
    Property<engine::OrderedMap<int, int64_t>> PushPackDict{this, "PushPackDict"};   // offered since, by pack
    Property<engine::OrderedMap<int, int64_t>> CDPackDict{this, "CDPackDict"};   // offered until, by pack that rests
    Property<int> PayLevel{this, "PayLevel"};                                    // for which GiftLevel was chosen first
    Property<int> GiftLevel{this, "GiftLevel"};                                  // how expensive the offers are
};

struct ShowSeniorRewardItem {
    int type = 0;   // a RewardType
    int id = 0;

    bool operator==(const ShowSeniorRewardItem&) const = default;
};
RECORD(ShowSeniorRewardItem, type, id)

// Rare rewards that are presented only once and that the player has seen.
class ShowSeniorRewardData : public DataBlock {
public:
    ShowSeniorRewardData() : DataBlock(DBNameConfig::ShowSeniorDBName) {}
    Property<std::vector<ShowSeniorRewardItem>> ShowSeniorRewardItems{this, "ShowSeniorRewardItems"};   // oldest first

    void AddShowHistory(int type, int id) { ShowSeniorRewardItems.Edit().push_back({type, id}); }
    bool CheckHistory(int type, int id) const;
};

}   // namespace game
