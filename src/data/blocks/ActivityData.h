#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"
#include "engine/core/Enum.h"
#include "engine/core/Record.h"

#include <vector>

namespace game {

// ActiveCenterCfg::ActiveType.
ENUM(EActivityType, EndlessGift = 1002, SeasonPass = 1003, ActiveFindTreasure = 1007)

struct ActivityData {
    int ActivityId = 0;     // its ActiveCenterCfg row
    int EndTimestamp = 0;   // seconds since 1970
};
RECORD(ActivityData, ActivityId, EndTimestamp)

// Which activity of each type runs. OperationActivityManager opens and closes them.
class OperationActivityData : public DataBlock {
public:
    OperationActivityData() : DataBlock(DBNameConfig::OperationActivityDBName) {}
    Property<engine::OrderedMap<int, ActivityData>> ActivityDatas{this, "ActivityDatas"};   // by EActivityType
};

// What hears when an activity of its type begins and ends.
class IOperationActivityLife {
public:
    virtual void OnActivityOpen(EActivityType type, int activeCfgId) = 0;
    virtual void OnActivityClose(EActivityType type, int activeCfgId) = 0;

protected:
    ~IOperationActivityLife() = default;
};

// A chain of gifts; one must be taken to see the next.
class EndlessGiftData : public DataBlock, public IOperationActivityLife {
public:
    EndlessGiftData() : DataBlock(DBNameConfig::EndlessGiftDBName) {}
    Property<int> ActiveCenterId{this, "ActiveCenterId"};
    Property<int> Stall{this, "Stall", 1};   // the player's place, from 1

    void OnActivityOpen(EActivityType type, int activeCfgId) override;
    void OnActivityClose(EActivityType type, int activeCfgId) override;
    void ResetEndlessData(int activeCenterId);
};

class ActiveSeasonPassData : public DataBlock, public IOperationActivityLife {
public:
    ActiveSeasonPassData() : DataBlock(DBNameConfig::ActiveSeasonPassDBName) {}
    Property<int> SeasonIdNew{this, "SeasonIdNew", -1};   // of old saves
    Property<int> ActiveCenterId{this, "ActiveCenterId"};
    Property<int> SeasonCurLv{this, "SeasonCurLv", 1};
    Property<std::vector<int>> AllBuy{this, "AllBuy"};   // tiers
    // Tiers whose reward was taken, by level.
    Property<engine::OrderedMap<int, std::vector<int>>> AllReceiveRewards{this, "AllReceiveRewards"};

    void OnActivityOpen(EActivityType type, int activeCfgId) override;
    void OnActivityClose(EActivityType type, int activeCfgId) override;
    void ResetData();
};

// The treasure hunt: boards of hidden rewards.
class ActiveFindTreasureData : public DataBlock, public IOperationActivityLife {
public:
    ActiveFindTreasureData() : DataBlock(DBNameConfig::ActiveFindTreasureDBName) {}
    Property<int> ActiveCenterId{this, "ActiveCenterId"};
    Property<int> GameLoop{this, "GameLoop"};                                  // cleared boards
    Property<int> TotalTimes{this, "TotalTimes"};                              // draws, over all activities
    Property<std::vector<int>> ProgressReward{this, "ProgressReward"};         // taken ones
    Property<engine::OrderedMap<int, int>> BlockReward{this, "BlockReward"};   // found on this board, by reward

    void OnActivityOpen(EActivityType type, int activeCfgId) override;
    void OnActivityClose(EActivityType type, int activeCfgId) override;
    void Clear();
    void GameLoopAdd();   // on to the next board
    void UpdateBlockReward(int id, int times) { BlockReward.Edit()[id] += times; }
};

// The pass of the ladder's season.
class ArenaSeasonPassData : public DataBlock {
public:
    ArenaSeasonPassData() : DataBlock(DBNameConfig::ArenaSeasonPassDBName) {}
    Property<int> ActiveCenterId{this, "ActiveCenterId"};   // an ArenaSeasonCfg row
    Property<int> MoneyBuyTimes{this, "MoneyBuyTimes"};     // levels bought for real money
    Property<int> TodayExpNum{this, "TodayExpNum"};
    Property<int> SeasonCurLv{this, "SeasonCurLv", 1};
    Property<int> SeasonFull{this, "SeasonFull"};        // 1: past the last level
    Property<std::vector<int>> AllBuy{this, "AllBuy"};   // tiers
    // Tiers whose reward was taken, by level.
    Property<engine::OrderedMap<int, std::vector<int>>> AllReceiveRewards{this, "AllReceiveRewards"};

    void ResetData();
    // Begins anew when it is another season.
    void CheckSeasonUpdate(int curSeasonId);
    // Takes what is left of the experience that a season gave.
    static void ResetActivityItem(int activityId);
};

}   // namespace game
