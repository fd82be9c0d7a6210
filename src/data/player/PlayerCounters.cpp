#include "data/player/PlayerCounters.h"

#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/math/Numbers.h"
#include "framework/table/TableManager.h"
#include "framework/time/TimeManager.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/HeroCfg.h"

#include <algorithm>

namespace game {
namespace {

using Counts = engine::OrderedMap<int, int>;

int Ask(Property<Counts>& counts, int kind) {
    if (!counts->Has(kind)) counts.Edit().Add(kind, 0);
    return counts->Get(kind);
}

int AskOrSum(Property<Counts>& counts, int kind) {
    if (kind != 0) return Ask(counts, kind);
    int64_t sum = 0;
    for (const auto& [each, count] : counts.Get()) sum += count;
    return engine::ClampToInt(sum);
}

int Put(Property<Counts>& counts, int kind, int count) { return counts.Edit().Set(kind, count); }

int Add(Property<Counts>& counts, int kind, int amount) {
    int& count = counts.Edit()[kind];
    return count = engine::ClampToInt(int64_t(count) + amount);
}

template <class Row>
void AddByQuality(Property<Counts>& counts, const Counts& result) {
    for (const auto& [id, count] : result)
        if (const Row* row = TableManager::Ins().GetTableData<Row>(id)) Add(counts, row->Quality, count);
}

}   // namespace

int PlayerCounters::GetGiftTimes(int giftId) { return Ask(GetData<PlayerDB>().GiftTimes, giftId); }
int PlayerCounters::GetActivityStartTime(int actType) const {
    return GetData<PlayerDB>().ActivitStartTime->Get(actType);
}

int PlayerCounters::UpdateGiftTimes(int giftId, int num) { return Put(GetData<PlayerDB>().GiftTimes, giftId, num); }

int PlayerCounters::UpdateGetItmesNum(int id, int add) { return Add(GetData<PlayerDB>().GetItmesNum, id, add); }
int PlayerCounters::UpdateCostItmesNum(int id, int add) { return Add(GetData<PlayerDB>().CostItemsNum, id, add); }
int PlayerCounters::UpdateOpenTreasureBox(int id, int add) {
    return Add(GetData<PlayerDB>().OpenTreasureBoxTimes, id, add);
}
int PlayerCounters::UpdateHeroUpgradeTimes(int type, int times) {
    return Add(GetData<PlayerDB>().HeroUpgradeTimes, type, times);
}
int PlayerCounters::UpdateDailyRechage(int amount) {
    return Add(GetData<PlayerDB>().DailyRechage, TimeManager::GetCurDay(), amount);
}

void PlayerCounters::UpdateFruitComposeTimes(const Counts& result) {
    AddByQuality<DivineTreeFruitCfg>(GetData<PlayerDB>().FruitComposeTimes, result);
}

void PlayerCounters::UpdateOldGift(int giftID) {
    auto& gifts = GetData<PlayerDB>().OldGift;
    if (std::ranges::find(gifts.Get(), giftID) == gifts->end()) gifts.Edit().push_back(giftID);
}

int PlayerCounters::GetExchangeTimes(int exId) { return Ask(GetData<PlayerDB>().ExchangeTimes, exId); }

int PlayerCounters::GetAcquiredItemsNum(int id) { return Ask(GetData<PlayerDB>().GetItmesNum, id); }

int PlayerCounters::GetCostItemsNum(int id) { return Ask(GetData<PlayerDB>().CostItemsNum, id); }

int PlayerCounters::GetCollectTimes(int id) { return AskOrSum(GetData<PlayerDB>().CollectResTimes, id); }

int PlayerCounters::GetOpenTreasureBox(int id) { return AskOrSum(GetData<PlayerDB>().OpenTreasureBoxTimes, id); }

int PlayerCounters::GetHeroUpgradeTimes(int id) { return AskOrSum(GetData<PlayerDB>().HeroUpgradeTimes, id); }

int PlayerCounters::GetPayAdTimes(int type) { return Ask(GetData<PlayerDB>().PayAdTimes, type); }

int PlayerCounters::UpdatePayAdTimes(int type, int num) { return Put(GetData<PlayerDB>().PayAdTimes, type, num); }

int PlayerCounters::UpdateExchangeTimes(int exId, int num) { return Put(GetData<PlayerDB>().ExchangeTimes, exId, num); }

int PlayerCounters::SetActivityStartTime(int actType, int time) {
    return Put(GetData<PlayerDB>().ActivitStartTime, actType, time == -1 ? TimeManager::GetCurSeconds() : time);
}

int PlayerCounters::UpdatePetUpgradeTimes(int type) { return Add(GetData<PlayerDB>().PetUpgradeTimes, type, 1); }

void PlayerCounters::UpdateHeroComposeTimes(const Counts& result) {
    AddByQuality<HeroCfg>(GetData<PlayerDB>().HeroComposeTimes, result);
}

}   // namespace game
