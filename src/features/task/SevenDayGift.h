#pragma once

#include "features/shop/GiftPackTool.h"

#include <cstdint>
#include <optional>

namespace game {

struct OrderExtData;

// The limited gift of each day of the first week: the rows of ShopGiftPack.csv whose Part is 100 plus the day. Days
// count from 1.
namespace SevenDayGift {

inline constexpr int ForPart = 8;   // of its rows in MoneyTemplate.csv

// The first number of a gift's Price. Any other number is the item that it costs.
enum Currency { Video = 0, Money = 1 };

std::optional<GiftStruct> GetGift(int day);
int64_t GetRemainSeconds(const ShopGiftPackCfg& gift);

// For the city and the window: whether the gift can still be had and needs no payment, or was not looked at yet.
bool HasRedDot(int day);

// Grants the gift, shows it and counts the purchase. The caller has taken the price.
void GetReward(const ShopGiftPackCfg& gift);
// The order's text is "MoneyTemplate id;gift id".
bool Delivery(const OrderExtData& extData);

}   // namespace SevenDayGift

}   // namespace game
