#include "features/shop/offers/DailyGifts.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/CalendarData.h"
#include "data/blocks/DailyGiftPackData.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/text/Date.h"
#include "features/shop/offers/OfferTools.h"
#include "features/shop/pay/PayTool.h"
#include "framework/table/Rows.h"
#include "tables/RechargeAccumulatedCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game::DailyGifts {

using CommonTools::GetUtcTimeStamp;
using engine::Utc8;
using enum DailyGiftPackType;

namespace {

DailyGiftPackData& Data() { return GetData<DailyGiftPackData>(); }
PlayerDB& Player() { return GetData<PlayerDB>(); }

bool HasStarted(DailyGiftPackType type) {
    return Data().GetRefreshTimestamp(int(type)) != 0 && Player().GetGiftPackLoop(int(type)) != 0;
}

int64_t EndOf(DailyGiftPackType type) { return GetPeriodEnd(type, Data().GetRefreshTimestamp(int(type))); }

GiftPackTool::Rows RowsOf(DailyGiftPackType type) {
    return GiftPackTool::GetGiftPackCfgs(int(type), Player().GetGiftPackLoop(int(type)));
}

void Grant(const ShopGiftPackCfg& gift) {
    OfferTools::GrantBag(gift.Reward, TAEvents::NewResChangeReason::DailyGiftReceive);
    GiftPackTool::CountPurchase(gift);
}

void CountRechargeDay() {
    UpdateRewardProgress();   // a late order must not count for a month that is over
    const int64_t now = GetUtcTimeStamp();
    if (Data().RechargeTimestamp != 0 && engine::NextMidnight(Data().RechargeTimestamp, Utc8) >= now) return;
    ++Data().RechargeDay;
    Data().RechargeTimestamp = int(now);
}

int64_t StageSecondsLeft() { return engine::NextMonth(Data().RewardProgressTimestamp, Utc8) - GetUtcTimeStamp(); }

int HighestStageLoop() {
    int loop = 1;
    for (const RechargeAccumulatedCfg& row : AllRows<RechargeAccumulatedCfg>())
        if (GetData<LevelData>().CurrentLevel - 1 >= row.LoopUp) loop = std::max(loop, row.Loop);
    return loop;
}

bool CanClaim(int index) {
    const auto stages = GetStages();
    return index == Data().RewardCount && index < int(stages.size()) && StageSecondsLeft() > 0 &&
           Data().RechargeDay >= stages[size_t(index)]->NeedDay;
}

}   // namespace

int64_t GetPeriodEnd(DailyGiftPackType type, int64_t start) {
    if (type == MonthlyGiftPack) return engine::NextMonth(start, Utc8);
    const int64_t tomorrow = engine::NextMidnight(start, Utc8);
    if (type == DailyGiftPack) return tomorrow;
    return tomorrow + int64_t(7 - engine::Weekday(start, Utc8)) * engine::SecondsPerDay;
}

// A list from the future was renewed by a clock that was ahead.
bool IsDue(DailyGiftPackType type) {
    const int64_t now = GetUtcTimeStamp();
    return !HasStarted(type) || EndOf(type) < now || now < Data().GetRefreshTimestamp(int(type));
}

int64_t GetPartRemainTime(DailyGiftPackType type) { return std::max<int64_t>(0, EndOf(type) - GetUtcTimeStamp()); }

void UpdateRefreshTime() {
    for (const DailyGiftPackType type : engine::ValuesOf<DailyGiftPackType>()) {
        if (!IsDue(type)) continue;
        const int part = int(type);
        int loop = 1;
        if (HasStarted(type)) {
            Player().AddGiftPackRefreshCount(part);
            loop = GiftPackTool::GetShopGiftPackMaxLoop(part);
            GiftPackTool::GiftTimesReset(part, loop);
        }
        Player().SetGiftPackLoop(part, loop);
        Data().SetRefreshTimestamp(part, GetUtcTimeStamp());
    }
}

std::vector<GiftStruct> GetGifts(DailyGiftPackType type) { return GiftPackTool::GetGiftCfg(RowsOf(type), true, true); }

bool CostsMoney(const ShopGiftPackCfg& gift) { return !gift.Price.empty() && gift.Price[0] != 0; }

bool IsFreeNow(const ShopGiftPackCfg& gift) {
    return gift.Part == int(DailyGiftPack) && gift.Stall == 1 &&
           PlayerManager::Ins().GetGiftTimes(gift.ID) < DataManager::GlobalInt("DailyFreeTimes");
}

void TakeUnpaidGift(const ShopGiftPackCfg& gift) {
    if (GiftPackTool::GetResidueNum(gift) > 0) Grant(gift);
}

bool Delivery(const OrderExtData& extData) {
    const std::vector<int> fields = PayTool::ReadNumbers(extData.Ext, 2);
    const auto* gift = fields.empty() ? nullptr : AllRows<ShopGiftPackCfg>().Find(fields[1]);
    if (!gift || gift->Part < int(DailyGiftPack) || gift->Part > int(MonthlyGiftPack)) return false;
    Grant(*gift);
    CountRechargeDay();
    CityEntries::Refresh("DailyGiftPack");
    return true;
}

// The progress of a month that is over is put aside, since the clock may be wrong.
int64_t UpdateRewardProgress() {
    DailyGiftPackData& data = Data();
    const int last = data.RewardProgressTimestamp, now = int(GetUtcTimeStamp());
    const auto monthOf = [](int moment) { return engine::DayNumber(engine::NextMonth(moment, Utc8), Utc8); };
    const int lastMonth = monthOf(last), month = monthOf(now);
    if (last != 0 && lastMonth == month) return StageSecondsLeft();
    CalendarData& calendar = GetData<CalendarData>();
    if (last != 0) calendar.PutAside({data.Name(), lastMonth, data.ToJSON()});
    if (calendar.TakeBack(data, month)) return StageSecondsLeft();
    data.RewardProgressTimestamp = now;
    data.RewardProgressLoop = last == 0 ? 1 : HighestStageLoop();
    data.RewardCount = 0;
    data.RechargeDay = 0;
    data.RechargeTimestamp = 0;
    return StageSecondsLeft();
}

std::vector<const RechargeAccumulatedCfg*> GetStages() {
    std::vector<const RechargeAccumulatedCfg*> stages;
    for (const RechargeAccumulatedCfg& row : AllRows<RechargeAccumulatedCfg>())
        if (row.Loop == Data().RewardProgressLoop) stages.push_back(&row);
    return stages;
}

float GetProgress(const std::vector<int>& needDays, int rechargeDay) {
    size_t last = 0;   // that is reached, or the first
    while (last + 1 < needDays.size() && needDays[last + 1] <= rechargeDay) ++last;
    if (last + 1 >= needDays.size()) return float(needDays.size());
    const float fraction = float(rechargeDay - needDays[last]) / float(needDays[last + 1] - needDays[last]);
    return std::max(0.f, float(last + 1) + fraction);
}

bool ClaimStage(int index) {
    if (!CanClaim(index)) return false;
    ++Data().RewardCount;
    OfferTools::GrantBag(GetStages()[size_t(index)]->Reward, TAEvents::NewResChangeReason::DailyGiftReceive);
    return true;
}

bool HasRedDot(int giftId) {
    const auto& gift = GetRow<ShopGiftPackCfg>(giftId);
    return gift.Loop == Player().GetGiftPackLoop(gift.Part) && !CostsMoney(gift) &&
           GiftPackTool::GetResidueNum(gift) > 0;
}

// A list is only renewed when the window opens, so one that is due has a red dot.
bool ShouldShowRedDot(DailyGiftPackType type) {
    return IsDue(type) || std::ranges::any_of(RowsOf(type), HasRedDot, &ShopGiftPackCfg::ID);
}

bool ShouldShowMainRedDot() {
    return CanClaim(Data().RewardCount) || std::ranges::any_of(engine::ValuesOf<DailyGiftPackType>(), ShouldShowRedDot);
}

}   // namespace game::DailyGifts
