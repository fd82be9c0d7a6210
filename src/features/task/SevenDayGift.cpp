/*
 * Finds, prices and grants the limited gift of each day of the first week. Days and gift rows are
 * converted into each other through the row's Part, and the time limit is worked out from the day
 * and the time since the week began. Both ways of getting a gift, directly or through a paid
 * order, end in GetReward, so the count of purchases and the city's red dot are updated in one
 * place.
 */
#include "features/task/SevenDayGift.h"

#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/core/Log.h"
#include "features/shop/pay/PayTool.h"
#include "features/task/TaskTool.h"
#include "framework/table/Rows.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/ShowReward.h"

#include <algorithm>

namespace game::SevenDayGift {

namespace {

// Day 1 must come out as SevenWelfare1: with that at 101 this is 100, and a Part of 103 is day 3.
constexpr int partBeforeFirstDay = int(EGiftType::SevenWelfare1) - 1;

int DayOf(const ShopGiftPackCfg& gift) { return gift.Part - partBeforeFirstDay; }
// A video counts as free whatever its amount is; for other currencies the amount decides.
bool IsFree(const GiftStruct& gift) { return gift.Config->Price[0] == Video || gift.Config->Price[1] == 0; }
bool WasSeen(const GiftStruct& gift) {
    return std::ranges::count(PlayerManager::Ins().PlayerData().OldGift.Get(), gift.Id) > 0;
}

}   // namespace

// Only the first gift of the day's Part is used. A day without one gives nullopt, which callers
// have to check.
std::optional<GiftStruct> GetGift(int day) {
    const std::vector<GiftStruct> gifts = GiftPackTool::GetGiftCfg(partBeforeFirstDay + day, true, true);
    return gifts.empty() ? std::nullopt : std::optional(gifts.front());
}

// The gift of day n ends n times its Duration, in minutes, after the week began.
int64_t GetRemainSeconds(const ShopGiftPackCfg& gift) {
    // For day 2 and a Duration of 1440 the gift lasts 2 * 60 * 1440 = 172800 seconds, so 100000
    // seconds into the week 72800 are left. After the end the result is zero or negative.
    return int64_t(DayOf(gift)) * 60 * gift.Duration - PlayerManager::Ins().GetSevenTime();
}

bool HasRedDot(int day) {
    const std::optional<GiftStruct> gift = GetGift(day);
    if (!gift || gift->ResidueNum == 0 || GetRemainSeconds(*gift->Config) < 1) return false;
    // A free gift keeps its dot until it is taken or ends, while one with a price loses it once it
    // was looked at.
    return IsFree(*gift) || !WasSeen(*gift);
}

void GetReward(const ShopGiftPackCfg& gift) {
    ShowRewardStruct show{.IsUpSpring = true};
    DropBag::Of(gift.Reward).Roll(show.RewardDic);
    SimTools::ShowReward(std::move(show), TAEvents::NewResChangeReason::SevenTaskGiftReceive, true);
    // Counted before the refresh below, whose red dot depends on how many are left.
    GiftPackTool::CountPurchase(gift);
    CityEntries::Refresh("Task7Day");
}

// For "12;345" the gift is row 345. The check of the day refuses rows that exist but belong to
// another kind of gift; then nothing is granted and the order's text is logged.
bool Delivery(const OrderExtData& extData) {
    const std::vector<int> numbers = PayTool::ReadNumbers(extData.Ext, 2);
    const ShopGiftPackCfg* gift = numbers.empty() ? nullptr : FindRow<ShopGiftPackCfg>(numbers[1]);
    if (!gift || DayOf(*gift) < 1 || DayOf(*gift) > TaskTool::SevenDays) {
        engine::Log(engine::LogLevel::Error, "参数错误:", extData.Ext);
        return false;
    }
    GetReward(*gift);
    return true;
}

}   // namespace game::SevenDayGift
