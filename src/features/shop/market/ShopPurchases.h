#pragma once

#include "data/blocks/ShopData.h"
#include "framework/define/ItemsStruct.h"
#include "ui_common/rewards/DropBag.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct OrderExtData;
struct ShopGiftPackCfg;
struct ShopResourceCfg;

// ShopDayCfg::CurrencyType. Daily gifts always cost real money.
enum class ShopCurrency { Free, Gold, Diamond };

// One of today's goods or gifts.
struct DailyShopShow {
    int Index = 0;   // in today's list
    int Id = 0, Number = 0;
    int Discount = 10;   // tenths of the full price
    ShopCurrency CurrencyType = ShopCurrency::Free;
    int Price = 0;   // before the discount; of a gift, its MoneyTemplateCfg row
    int ResiduesTimes = 0, LimitTimes = 0;

    ItemsStruct Cost() const;
};

// The present price of a good that is free once a day and then costs a video.
struct FreeOffer {
    bool IsFree = false;
    int VideosLeft = 0, VideosPerDay = 0;

    bool IsLeft() const { return IsFree || VideosLeft > 0; }
};

// The purchases of the shop. Each function takes the price, grants the goods in the same step and shows them, or
// changes nothing. None of them needs the shop's window.
namespace ShopPurchases {

// ShopResourceCfg::ExtraType: when a good comes with its bonus.
enum ExtraType { FirstPurchase = 1, Always };

std::vector<DailyShopShow> GetDailyGoods(EDailyShopType type);
void BuyDailyGood(int index);

FreeOffer GetDiamondOffer();
void TakeFreeDiamonds();
void TakeVideoDiamonds(const DailyShopShow& good);

FreeOffer GetGoldOffer();
void TakeFreeGold(const ShopResourceCfg& row);
void TakeVideoGold();

bool HasExtraReward(const ShopResourceCfg& row);
RewardMap RewardsOf(const ShopResourceCfg& row);   // what it would give now
// For rows whose price is an item.
void BuyResource(const ShopResourceCfg& row);
void BuyChest(const ShopResourceCfg& row);
// A chapter gift's price is [kind, value]: real money up to kind 1, not for sale at 2, and above that an item.
inline constexpr int NotForSale = 2;
bool BuyChapterGift(const ShopGiftPackCfg& gift, std::string_view reason);   // returns whether it was bought

// The text of an order for real money, and the delivery that reads it.
std::string ExtOf(const ShopResourceCfg& row);
std::string ExtOf(const ShopGiftPackCfg& gift);
std::string ExtOf(const DailyShopShow& gift);
bool Delivery(const OrderExtData& extData);

// Nothing in the game calls these yet.

// Grants a row of diamonds for a video, which counts as one of the day's gold videos.
void TakeVideoResource(const ShopResourceCfg& row);

}   // namespace ShopPurchases

}   // namespace game
