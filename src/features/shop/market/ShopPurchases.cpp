/*
 * Carries out the shop's purchases for items, free offers, videos and real money, from the price
 * to the goods on screen. When items pay, Charge comes before GrantAndShow, so a refusal leaves
 * the player's goods as they were. Real money takes two steps: ExtOf writes what was ordered into
 * a text, and Delivery later reads that text and grants the goods without charging. Free and video
 * offers are limited by counters in PlayerDB, while the counts of daily goods are kept by
 * ShopManager.
 */
#include "features/shop/market/ShopPurchases.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/FirstPayData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "engine/core/Log.h"
#include "engine/json/JsonWriter.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/shop/GiftPackTool.h"
#include "features/shop/market/ShopManager.h"
#include "features/shop/pay/PayTool.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "tables/ShopDayCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/ShopResourceCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"

#include <fmt/format.h>

namespace game {

namespace Ads = GameConfig::Ads;
namespace ItemId = GameConfig::ItemId;
namespace Reason = TAEvents::NewResChangeReason;

// Multiplies before dividing, because Discount / 10 alone would be 0 for every discount below 10.
// A price of 55 at 7 tenths gives 385 / 10 = 38, rounded down. Whatever is not Gold is priced in
// diamonds, Free included, so a caller that treats free goods apart must do so before asking.
ItemsStruct DailyShopShow::Cost() const {
    return {.Id = CurrencyType == ShopCurrency::Gold ? ItemId::Gold : ItemId::Diamond, .Num = Price * Discount / 10};
}

namespace ShopPurchases {

namespace {

PlayerDB& Player() { return GetData<PlayerDB>(); }
TreasureChestManager& Chests() { return TreasureChestManager::Ins(); }

// Chests that open at once show what they hold by themselves.
bool ShowsItself(int id) {
    const auto* chest = FindRow<RankBoxCfg>(id);
    return chest && chest->IsOpen == 1;
}

// On false the tip is already on screen, so callers simply return. It has to be the last check
// before the grant, since nothing after it gives the cost back.
bool Charge(const ItemsStruct& cost, std::string_view reason) {
    if (SimDataManager::Ins().TrySpend(cost.Id, cost.Num, reason)) return true;
    SimTools::ShowStringTipHud("Tips_item_error_1");
    return false;
}

// Grants the whole map, but lists for the windows only what ShowsItself leaves over. Goods made up
// of nothing but self-opening chests are still received, and no window opens for them.
void GrantAndShow(const RewardMap& goods, std::string_view reason) {
    std::vector<RewardShow> shown;
    for (const auto& [id, count] : goods)
        if (!ShowsItself(id)) shown.push_back(RewardTools::GetRewardShowById(id, count));
    RewardTools::ReceiveCommonItemDict(goods, reason);
    if (shown.empty()) return;
    ShowWindow<RewardPopPresenter>(shown);
    SimTools::ShowSeniorReward(shown, false);
}

// Comes after BuyGoods in both callers, so that listeners and the city entry find the purchase
// already counted.
void AnnounceDailyPurchase() {
    SoundManager::Ins().PlayEft(SoundNameDefine::ShopBuy);
    ZaveDedi::EventMgr().Send(EventConfig::OnBuyShopGoods);
    CityEntries::Refresh("Shop");
}

// Settles the random content once and hands it on. BuyChapterGift relies on this: it checks the
// room for the very goods it then grants, where a second roll could give others.
RewardMap RollGift(const ShopGiftPackCfg& gift) {
    RewardMap goods = DropBag::Of(gift.Reward).Roll();
    RewardTools::CalRandomItems(goods);
    return goods;
}

void GrantGift(const ShopGiftPackCfg& gift, const RewardMap& goods, std::string_view reason) {
    GrantAndShow(goods, reason);
    GiftPackTool::CountPurchase(gift);
}

// The order is already paid, so neither the remaining number nor the room for chests is asked
// here. An unknown ID grants nothing and returns false.
bool DeliverChapterGift(int giftId) {
    const auto* gift = FindRow<ShopGiftPackCfg>(giftId);
    if (gift) GrantGift(*gift, RollGift(*gift), Reason::ShopChapterReward);
    return gift != nullptr;
}

bool DeliverResource(int rowId, std::string_view reason) {
    const auto* row = FindRow<ShopResourceCfg>(rowId);
    if (!row) return false;
    RewardTools::ReceiveCommonItemDict(RewardsOf(*row), reason);
    // Must follow RewardsOf, which asks the same first-pay record for the bonus. Noted any
    // earlier, the purchase would no longer count as the first and the bonus would be lost.
    if (row->ExtraType == FirstPurchase && HasExtraReward(*row)) GetData<FirstPayData>().PutId(std::to_string(rowId));
    return true;
}

// A late order may arrive after the gifts have changed. Then no gift counts as bought.
bool DeliverDailyGift(int index, int id, int count) {
    // ID and number come out of the order's text, so they have to name at least one piece of a
    // known item or chest before anything is granted.
    if (count < 1 || !(FindRow<ItemsCfg>(id) || FindRow<RankBoxCfg>(id))) return false;
    GrantAndShow({{id, count}}, Reason::ShopBuyItemGet);
    // GetDailyGoods returns a list of its own, so BuyGoods may change the shop's data while this
    // loop runs.
    for (const DailyShopShow& gift : GetDailyGoods(EDailyShopType::DailyGift))
        if (gift.Index == index && gift.Id == id && gift.Number == count)
            ShopManager::Ins().BuyGoods(index, EDailyShopType::DailyGift);
    AnnounceDailyPurchase();
    return true;
}

}   // namespace

std::vector<DailyShopShow> GetDailyGoods(EDailyShopType type) {
    std::vector<DailyShopShow> shows;
    const ShopData::Goods& goods = ShopManager::Ins().GetDailyShopGoods(type);
    for (size_t i = 0; i < goods.size(); ++i) {
        const DailyShopItem& item = goods[i];
        const auto* row = FindRow<ShopDayCfg>(item.ShopDayId);
        if (!row || item.RewardShows.empty()) {
            engine::Log(engine::LogLevel::Error, "ShopDayId:商店物品 ID:", item.ShopDayId, " 数据不存在");
            continue;
        }
        // Index is the place in the shop's list, not in shows, because BuyGoods is called with it.
        // If the middle one of three goods is skipped, the result holds indexes 0 and 2. With 3
        // allowed and 1 bought, ResiduesTimes is 2.
        shows.push_back({.Index = int(i),
                         .Id = item.RewardShows[0].Id,
                         .Number = item.RewardShows[0].Number,
                         .Discount = item.Discount,
                         .CurrencyType = ShopCurrency(row->CurrencyType),
                         .Price = row->Price,
                         .ResiduesTimes = row->ShopTimes - item.Purchased,
                         .LimitTimes = row->ShopTimes});
    }
    return shows;
}

void BuyDailyGood(int index) {
    for (const DailyShopShow& good : GetDailyGoods(EDailyShopType::DailyShop)) {
        if (good.Index != index || good.ResiduesTimes < 1) continue;
        const RewardMap goods{{good.Id, good.Number}};
        // Room is asked first, so that full chests do not cost the player the price.
        if (!Chests().HasRoomFor(goods) || !Charge(good.Cost(), Reason::ShopBuyItemConsume)) return;
        GrantAndShow(goods, Reason::ShopBuyItemGet);
        ShopManager::Ins().BuyGoods(index, EDailyShopType::DailyShop);
        AnnounceDailyPurchase();
    }
}

FreeOffer GetDiamondOffer() {
    return {Player().FreeDimondTimes < Ads::FreeDimondTimes, Ads::AdDiamondTimes - Player().AdDimondTimes.Get(),
            Ads::AdDiamondTimes};
}

void TakeFreeDiamonds() {
    ++Player().FreeDimondTimes;
    GrantAndShow({{ItemId::Diamond, Ads::AdDiamondRewarded}}, Reason::ShopFreeDiamond);
}

// Raises the counter from which GetDiamondOffer works out VideosLeft. The limit is not tested
// here, so the caller must have seen a video left in the offer.
void TakeVideoDiamonds(const DailyShopShow& good) {
    ++Player().AdDimondTimes;
    GrantAndShow({{good.Id, good.Number}}, Reason::AdGetGood);
}

FreeOffer GetGoldOffer() {
    return {Player().FreeGoldTimes < Ads::FreeGoldTimes, Ads::AdGoldTimes - Player().AdGoldTimes.Get(),
            Ads::AdGoldTimes};
}

void TakeFreeGold(const ShopResourceCfg& row) {
    ++Player().FreeGoldTimes;
    GrantAndShow(RewardsOf(row), Reason::ShopResource);
}

void TakeVideoGold() {
    ++Player().AdGoldTimes;
    GrantAndShow({{ItemId::Gold, ShopManager::GetGoldShopNum(nullptr)}}, Reason::AdGetGold);
}

bool HasExtraReward(const ShopResourceCfg& row) {
    // The key is the row's ID as text. DeliverResource stores it in the same form, and the two
    // must stay alike.
    return row.ExtraType == Always ||
           (row.ExtraType == FirstPurchase && GetData<FirstPayData>().IsFirstPay(std::to_string(row.ID)));
}

RewardMap RewardsOf(const ShopResourceCfg& row) {
    // ResourceNum and ExtraReward are pairs of item ID and amount. ExtraReward is read only when
    // the bonus applies, so a row without a bonus may leave it empty.
    RewardMap rewards{{row.ResourceNum[0], row.ResourceNum[1]}};
    if (HasExtraReward(row)) AddIntDic(rewards, row.ExtraReward[0], row.ExtraReward[1]);
    return rewards;
}

void BuyResource(const ShopResourceCfg& row) {
    if (!Charge({.Id = row.Price[0], .Num = row.Price[1]}, Reason::ShopBuyItemDiamond)) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::ShopBuy);
    GrantAndShow(RewardsOf(row), Reason::ShopResource);
}

void BuyChest(const ShopResourceCfg& row) {
    RewardMap goods{{row.ResourceNum[0], row.ResourceNum[1]}};
    // Done before the room check and the charge, so that both decide about the final content.
    RewardTools::CalRandomItems(goods);
    if (!Chests().HasRoomFor(goods) || !Charge({.Id = row.Price[0], .Num = row.Price[1]}, Reason::ShopBuyItemDiamond))
        return;
    GrantAndShow(goods, Reason::ShopBuyItemDiamond);
    Analytics::Track(TAEvents::ShopDiamondBox, TAParams::ShopDiamondBox{row.ShopLv});
}

bool BuyChapterGift(const ShopGiftPackCfg& gift, std::string_view reason) {
    // Both tests come before the roll and the charge. Price[0] is used as an item ID here, so
    // gifts for real money or marked NotForSale must not be passed in.
    if (GiftPackTool::GetResidueNum(gift) < 1 || PopUpTools::CheckResLackPop(gift.Price[0], gift.Price[1]))
        return false;
    const RewardMap goods = RollGift(gift);
    if (!Chests().HasRoomFor(goods) || !Charge({.Id = gift.Price[0], .Num = gift.Price[1]}, Reason::ShopBuyItemConsume))
        return false;
    GrantGift(gift, goods, reason);
    return true;
}

// Gives "Key;12" for a key row with ID 12 and "Diamond;12" for a row of any other type. The word
// only picks the reason in Delivery, as both lead to DeliverResource with the row's ID.
std::string ExtOf(const ShopResourceCfg& row) {
    return fmt::format("{};{}", row.ShopType == int(ShopResType::Key) ? "Key" : "Diamond", row.ID);
}

std::string ExtOf(const ShopGiftPackCfg& gift) { return fmt::format("ChapterGift;{}", gift.ID); }

std::string ExtOf(const DailyShopShow& gift) {
    return fmt::format("DailyGift;{};{};{}", gift.Index, gift.Id, gift.Number);
}

// Tries one kind after another; an empty result passes the text on to the next, and a text of no
// known kind returns false. The words and the number of fields must match what ExtOf writes:
// "DailyGift;2;30;5" is read as index 2, ID 30 and number 5.
bool Delivery(const OrderExtData& extData) {
    using PayTool::ReadExt;
    if (const auto fields = ReadExt(extData.Ext, "Diamond", 1); !fields.empty())
        return DeliverResource(fields[0], Reason::ShopPayDiamondGet);
    if (const auto fields = ReadExt(extData.Ext, "Key", 1); !fields.empty())
        return DeliverResource(fields[0], Reason::ShopPayKeyGet);
    if (const auto fields = ReadExt(extData.Ext, "ChapterGift", 1); !fields.empty())
        return DeliverChapterGift(fields[0]);
    if (const auto fields = ReadExt(extData.Ext, "DailyGift", 3); !fields.empty())
        return DeliverDailyGift(fields[0], fields[1], fields[2]);
    return false;
}

void TakeVideoResource(const ShopResourceCfg& row) {
    ++Player().AdGoldTimes;
    GrantAndShow({{row.ResourceNum[0], row.ResourceNum[1]}}, Reason::ShopAdDiamond);
    ServerDataManager::Ins().SaveImmediately();
}

}   // namespace ShopPurchases

}   // namespace game
