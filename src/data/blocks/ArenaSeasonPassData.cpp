#include "data/blocks/ArenaSeasonPassData.h"

#include "data/blocks/CalendarData.h"
#include "data/items/ItemsData.h"
#include "data/items/SimDataManager.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "framework/table/TableManager.h"
#include "tables/ArenaSeasonCfg.h"

#include <algorithm>

namespace game {
namespace {

// Returns 0 for a season without one, or without a row.
int ExpItemOf(int seasonId) {
    const auto* season = seasonId > 0 ? TableManager::Ins().GetTableData<ArenaSeasonCfg>(seasonId) : nullptr;
    return season ? std::max(season->ExpItem, 0) : 0;
}

}   // namespace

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
    const int oldSeasonId = ActiveCenterId;
    if (oldSeasonId > 0) PutAside();
    ResetData();
    // Taking the item sends events, and their listeners must find the new season.
    ActiveCenterId = curSeasonId;
    ResetActivityItem(oldSeasonId);
    TakeBack();
}

void ArenaSeasonPassData::ResetActivityItem(int activityId) {
    const int item = ExpItemOf(activityId);
    SimDataManager& items = SimDataManager::Ins();
    if (const int left = item ? items.GetResItemNum(item) : 0) items.ChangeResItemNum(item, -left, "");
}

void ArenaSeasonPassData::PutAside() {
    ClosedProgress progress{Name(), ActiveCenterId, ToJSON()};
    if (const int item = ExpItemOf(ActiveCenterId)) progress.Items.Set(item, GetData<ItemsData>().GetNumById(item));
    GetData<CalendarData>().PutAside(std::move(progress));
}

void ArenaSeasonPassData::TakeBack() {
    const std::optional<ClosedProgress> progress = GetData<CalendarData>().TakeBack(*this, ActiveCenterId);
    if (!progress) return;
    TodayExpNum = 0;
    for (const auto& [item, count] : progress->Items) GetData<ItemsData>().AddItem(item, count, {});
}

}   // namespace game
