#pragma once

#include "engine/core/value/Enum.h"
#include "features/shop/GiftPackTool.h"

#include <cstdint>
#include <vector>

namespace game {

struct OrderExtData;
struct RechargeAccumulatedCfg;

// The three lists of gifts. The numbers are those of EGiftType.
ENUM(DailyGiftPackType, DailyGiftPack = 2, WeeklyGiftPack, MonthlyGiftPack)

// The rules of the daily, weekly and monthly gifts, and of the stage rewards for the days of a month on which the
// player has paid for one. All periods end at midnight in UTC+8.
namespace DailyGifts {

// The end of the period that begins at this moment. A week that begins on a Sunday lasts until the Monday after next.
int64_t GetPeriodEnd(DailyGiftPackType type, int64_t start);
int64_t GetPartRemainTime(DailyGiftPackType type);   // in seconds; 0 once the list is due

// Renews the lists that are due. Their next period begins now.
bool IsDue(DailyGiftPackType type);
void UpdateRefreshTime();
std::vector<GiftStruct> GetGifts(DailyGiftPackType type);

bool CostsMoney(const ShopGiftPackCfg& gift);   // the others cost a video, or nothing
bool IsFreeNow(const ShopGiftPackCfg& gift);
void TakeUnpaidGift(const ShopGiftPackCfg& gift);   // does nothing if it is sold out
// The order's text is "money template;gift".
bool Delivery(const OrderExtData& extData);

// Starts a new month of stages if the last one is over. Returns the seconds until the current one ends.
int64_t UpdateRewardProgress();
std::vector<const RechargeAccumulatedCfg*> GetStages();
// In stages: 2.5 is half-way between the second and the third.
float GetProgress(const std::vector<int>& needDays, int rechargeDay);
// Stages are claimed in order. Returns false if this one is not reached or not the next.
bool ClaimStage(int index);

bool HasRedDot(int giftId);
bool ShouldShowRedDot(DailyGiftPackType type);
bool ShouldShowMainRedDot();

}   // namespace DailyGifts

}   // namespace game
