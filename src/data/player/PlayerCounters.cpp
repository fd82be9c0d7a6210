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

PlayerDB& Player() { return GetData<PlayerDB>(); }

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

int PlayerCounters::GetAcquiredItemsNum(int id) { return Ask(Player().GetItmesNum, id); }
int PlayerCounters::GetCostItemsNum(int id) { return Ask(Player().CostItemsNum, id); }
int PlayerCounters::GetCollectTimes(int id) { return AskOrSum(Player().CollectResTimes, id); }
int PlayerCounters::GetOpenTreasureBox(int id) { return AskOrSum(Player().OpenTreasureBoxTimes, id); }
int PlayerCounters::GetHeroUpgradeTimes(int id) { return AskOrSum(Player().HeroUpgradeTimes, id); }
int PlayerCounters::GetGiftTimes(int giftId) { return Ask(Player().GiftTimes, giftId); }
int PlayerCounters::GetExchangeTimes(int exId) { return Ask(Player().ExchangeTimes, exId); }
int PlayerCounters::GetPayAdTimes(int type) { return Ask(Player().PayAdTimes, type); }
int PlayerCounters::GetActivityStartTime(int actType) const { return Player().ActivitStartTime->Get(actType); }

int PlayerCounters::UpdatePayAdTimes(int type, int num) { return Put(Player().PayAdTimes, type, num); }
int PlayerCounters::UpdateExchangeTimes(int exId, int num) { return Put(Player().ExchangeTimes, exId, num); }
int PlayerCounters::UpdateGiftTimes(int giftId, int num) { return Put(Player().GiftTimes, giftId, num); }
int PlayerCounters::SetActivityStartTime(int actType, int time) {
    return Put(Player().ActivitStartTime, actType, time == -1 ? TimeManager::GetCurSeconds() : time);
}

int PlayerCounters::UpdateGetItmesNum(int id, int add) { return Add(Player().GetItmesNum, id, add); }
int PlayerCounters::UpdateCostItmesNum(int id, int add) { return Add(Player().CostItemsNum, id, add); }
int PlayerCounters::UpdateOpenTreasureBox(int id, int add) { return Add(Player().OpenTreasureBoxTimes, id, add); }
int PlayerCounters::UpdateHeroUpgradeTimes(int type, int times) { return Add(Player().HeroUpgradeTimes, type, times); }
int PlayerCounters::UpdatePetUpgradeTimes(int type) { return Add(Player().PetUpgradeTimes, type, 1); }
int PlayerCounters::UpdateDailyRechage(int amount) {
    return Add(Player().DailyRechage, TimeManager::GetCurDay(), amount);
}

void PlayerCounters::UpdateFruitComposeTimes(const Counts& result) {
    AddByQuality<DivineTreeFruitCfg>(Player().FruitComposeTimes, result);
}

void PlayerCounters::UpdateHeroComposeTimes(const Counts& result) {
    AddByQuality<HeroCfg>(Player().HeroComposeTimes, result);
}

void PlayerCounters::UpdateOldGift(int giftID) {
    auto& gifts = Player().OldGift;
    if (std::ranges::find(gifts.Get(), giftID) == gifts->end()) gifts.Edit().push_back(giftID);
}

}   // namespace game
