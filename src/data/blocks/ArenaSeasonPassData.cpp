#include "data/blocks/ArenaSeasonPassData.h"

#include "data/items/SimDataManager.h"
#include "framework/table/TableManager.h"
#include "tables/ArenaSeasonCfg.h"

namespace game {

ArenaSeasonPassData::ArenaSeasonPassData() : DataBlock(DBNameConfig::ArenaSeasonPassDBName) {}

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
    // Taking the item sends events, and their listeners must find the new season.
    const int oldSeasonId = ActiveCenterId;
    ActiveCenterId = curSeasonId;
    ResetActivityItem(oldSeasonId);
}

void ArenaSeasonPassData::ResetActivityItem(int activityId) {
    const auto* season = activityId > 0 ? TableManager::Ins().GetTableData<ArenaSeasonCfg>(activityId) : nullptr;
    if (!season || season->ExpItem <= 0) return;
    SimDataManager& items = SimDataManager::Ins();
    if (const int left = items.GetResItemNum(season->ExpItem)) items.ChangeResItemNum(season->ExpItem, -left, "");
}

}   // namespace game
