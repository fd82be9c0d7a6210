#include "data/blocks/ActivityData.h"

#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "framework/table/TableManager.h"
#include "tables/ActiveCenterCfg.h"
#include "tables/ArenaSeasonCfg.h"
#include "tables/ShopGiftPackCfg.h"

namespace game {

void EndlessGiftData::OnActivityOpen(EActivityType, int activeCfgId) { ActiveCenterId = activeCfgId; }
void EndlessGiftData::OnActivityClose(EActivityType, int activeCfgId) { ResetEndlessData(activeCfgId); }

void EndlessGiftData::ResetEndlessData(int activeCenterId) {
    Stall = 1;
    const auto* activity = TableManager::Ins().GetTableData<ActiveCenterCfg>(activeCenterId);
    if (!activity) return;
    for (const ShopGiftPackCfg& pack : TableManager::Ins().GetTable<ShopGiftPackCfg>())
        if (pack.Part == activity->RoundID) PlayerManager::Ins().UpdateGiftTimes(pack.ID, 0);
}

void ActiveSeasonPassData::OnActivityOpen(EActivityType, int activeCfgId) { ActiveCenterId = activeCfgId; }
void ActiveSeasonPassData::OnActivityClose(EActivityType, int) { ResetData(); }

void ActiveSeasonPassData::ResetData() {
    AllBuy = {};
    AllReceiveRewards = {};
    SeasonCurLv = 1;
}

void ActiveFindTreasureData::OnActivityOpen(EActivityType, int activeCfgId) { ActiveCenterId = activeCfgId; }
void ActiveFindTreasureData::OnActivityClose(EActivityType, int) { Clear(); }

void ActiveFindTreasureData::Clear() {
    GameLoop = 0;
    BlockReward = {};
    ProgressReward = {};
}

void ActiveFindTreasureData::GameLoopAdd() {
    ++GameLoop;
    BlockReward = {};
}

void ArenaSeasonPassData::ResetData() {
    AllBuy = {};
    AllReceiveRewards = {};
    SeasonCurLv = 1;
    TodayExpNum = 0;
    SeasonFull = 0;
    MoneyBuyTimes = 0;
}

void ArenaSeasonPassData::CheckSeasonUpdate(int curSeasonId) {
    if (curSeasonId == ActiveCenterId) return;
    ResetData();
    ResetActivityItem(ActiveCenterId);
    ActiveCenterId = curSeasonId;
}

void ArenaSeasonPassData::ResetActivityItem(int activityId) {
    const auto* season = activityId > 0 ? TableManager::Ins().GetTableData<ArenaSeasonCfg>(activityId) : nullptr;
    if (!season || season->ExpItem <= 0) return;
    SimDataManager& items = SimDataManager::Ins();
    if (const int left = items.GetResItemNum(season->ExpItem)) items.ChangeResItemNum(season->ExpItem, -left, "");
}

}   // namespace game
