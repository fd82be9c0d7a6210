#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "engine/json/JsonWriter.h"
#include "features/shop/ADTool.h"
#include "features/shop/market/ShopPopWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/ui/WindowKit.h"
#include "tables/ShopBoxCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/ShopResourceCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

namespace game {

namespace {

constexpr int normalBoxAd = 3, superiorBoxAd = 4;   // ad_type_id of the analytics
constexpr int tenBoxes = 10;

// Called after a video or a confirmation, when the shop may have been closed.
void RefreshShop() {
    if (auto* shop = GetWindow<ShopPresenter>()) shop->Refresh();
}

template <class Action>
engine::Callback<void()> ThenRefresh(Action action) {
    return [action] {
        action();
        RefreshShop();
    };
}

void TrackClick(std::string button) {
    Analytics::Track(TAEvents::ButtonClick, TAParams::ButtonClick{std::move(button)});
}

// The bonus has an entry of its own.
std::vector<RewardShow> ListRewards(const ShopResourceCfg& row) {
    std::vector<RewardShow> list{RewardTools::GetRewardShowById(row.ResourceNum[0], row.ResourceNum[1])};
    if (ShopPurchases::HasExtraReward(row))
        list.push_back(RewardTools::GetRewardShowById(row.ExtraReward[0], row.ExtraReward[1]));
    return list;
}

void OpenAndShow(TreasureBoxType type, int times, BoxCurrency currency) {
    BoxResults results = ShopManager::Ins().OpenTreasureBoxes(type, times, currency);
    if (auto* pop = GetWindow<ShopPopPresenter>()) {
        std::vector<RewardShow> rewards;
        for (const auto& [config, id, count] : results.Rewards)
            rewards.push_back(RewardTools::GetRewardShowById(id, count));
        if (results.Heroes.empty())
            pop->View().ShowRewardOpening(type, std::move(rewards));
        else
            pop->View().ShowOpening(type, std::move(results.Heroes));
    }
    RefreshShop();
}

}   // namespace

void ShopPresenter::OnCreated() {
    _life.Keep(ZaveDedi::EventMgr().Add(EventConfig::TimesEvent::DailyChange, [] {
        // The open confirmation may be about goods that are no longer offered.
        if (auto* pop = GetWindow<ShopPopPresenter>()) pop->View().HideConfirmation();
        RefreshShop();
    }));
}

void ShopPresenter::Open(std::optional<int> section) {
    ShowWindow<ShopPopPresenter>();
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->BottomTagChange(EMainBtnTag::Shop, false);
    Refresh();
    if (section) View().OnNavigationClick(EShopModule(*section));
}

void ShopPresenter::OnUpdate(float) {
    if (_second.Tick()) View().RefreshTimers();
}

void ShopPresenter::OnClosed() {
    HideWindow<ShopPopPresenter>();
    CityEntries::Refresh("Shop");
}

void ShopPresenter::ClickGoods(const DailyShopShow& good) {
    if (good.ResiduesTimes < 1) return;
    if (good.CurrencyType == ShopCurrency::Free) return AdBuyGoods(good);
    if (auto* pop = GetWindow<ShopPopPresenter>())
        pop->View().PurchaseConfirm(RewardTools::GetRewardShowById(good.Id, good.Number), good.Cost(),
                                    ThenRefresh([index = good.Index] { ShopPurchases::BuyDailyGood(index); }));
}

void ShopPresenter::ClickGift(const DailyShopShow& gift) {
    if (gift.ResiduesTimes > 0) Pay(gift.Price, ShopPurchases::ExtOf(gift));
}

void ShopPresenter::ClickResource(const ShopResourceCfg* row) {
    if (row->ResourceType == int(EShopPayType::Pay))
        return Pay(row->Price[0], ShopPurchases::ExtOf(*row), ListRewards(*row));
    if (row->ResourceType == int(EShopPayType::AD)) return AdBuyGold(*row);
    auto* pop = GetWindow<ShopPopPresenter>();
    if (!pop) return;
    if (row->ShopType == int(ShopResType::Chest))
        pop->View().ChestClick(*row, ThenRefresh([row] { ShopPurchases::BuyChest(*row); }));
    else
        pop->View().PurchaseConfirm(ListRewards(*row)[0], {.Id = row->Price[0], .Num = row->Price[1]},
                                    ThenRefresh([row] { ShopPurchases::BuyResource(*row); }));
}

void ShopPresenter::BuyChapterGift(const ShopGiftPackCfg* gift) {
    if (gift->Price[0] < ShopPurchases::NotForSale) return Pay(gift->Price[1], ShopPurchases::ExtOf(*gift));
    if (gift->Price[0] == ShopPurchases::NotForSale) return;
    ShopPurchases::BuyChapterGift(*gift, TAEvents::NewResChangeReason::ShopChapterReward);
    Refresh();
}

void ShopPresenter::OpenTreasureBox(TreasureBoxType type, int times) {
    const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type);
    if (!box) return;
    SimDataManager& items = SimDataManager::Ins();
    if (times == 0) times = items.GetResItemNum(box->OpenProp) >= tenBoxes ? tenBoxes : 1;
    if (const int left = ShopManager::Ins().GetBoxTimes(type); left < times)
        return SimTools::ShowStringTipHud({.Content = Text("SHOP_BOX_BUYTIME", left, box->BuyTimes)});
    if (!items.TrySpend(box->OpenProp, times, TAEvents::NewResChangeReason::ShopBoxConsume))
        return SimTools::ShowStringTipHud("SHOP_Hero_BOX_TIP");
    OpenAndShow(type, times, BoxCurrency::Keys);

    const std::vector<int> least = ShopManager::Ins().GetLeastTimes(type);
    if (type == TreasureBoxType::Merge_S && !least.empty())
        ZaveDedi::EventMgr().Send(EventConfig::OnLottery, {.Type = 1, .GuaranteeTimes = least.back()});
}

void ShopPresenter::OpenBoxByAd(TreasureBoxType type) {
    if (!ShopManager::Ins().IsAdReady(type)) return;
    const bool isNormal = type == TreasureBoxType::Merge_Normal;
    TrackClick(isNormal ? "buy_normalhero_button" : "buy_highhero_button");
    ADTool::CheckOrShowAdConfirmDialog(
        Text("R7_AD_Tip2"), [type] { OpenAndShow(type, 1, BoxCurrency::Video); },
        isNormal ? normalBoxAd : superiorBoxAd);
}

void ShopPresenter::OnReturnBtnClick() {
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->BottomTagChange(EMainBtnTag::Combat, true);
    Close();
}

void ShopPresenter::OnPaySuccess(const OrderExtData&) {
    if (!_paidRewards.empty()) ShowWindow<RewardPopPresenter>(std::exchange(_paidRewards, {}));
    RefreshShop();
}

void ShopPresenter::Refresh() {
    View().Refresh();
    CityEntries::Refresh("Shop");
}

void ShopPresenter::AdBuyGoods(const DailyShopShow& good) {
    const FreeOffer offer = ShopPurchases::GetDiamondOffer();
    if (offer.IsFree) {
        ShopPurchases::TakeFreeDiamonds();
        Refresh();
    } else if (offer.VideosLeft > 0) {
        ADTool::CheckOrShowAdConfirmDialog(Text("R7_AD_Tip1"),
                                           ThenRefresh([good] { ShopPurchases::TakeVideoDiamonds(good); }));
    }
}

void ShopPresenter::AdBuyGold(const ShopResourceCfg& row) {
    const FreeOffer offer = ShopPurchases::GetGoldOffer();
    if (offer.IsFree) {
        ShopPurchases::TakeFreeGold(row);
        Refresh();
    } else if (offer.VideosLeft > 0) {
        TrackClick("ad_click_gold_receive");
        ADTool::CheckOrShowAdConfirmDialog(Text("R7_AD_Tip1"), ThenRefresh(ShopPurchases::TakeVideoGold));
    } else {
        SimTools::ShowStringTipHud("ad_no_times");
    }
}

void ShopPresenter::Pay(int moneyTemplateCfgId, std::string ext, std::vector<RewardShow> shownAfterwards) {
    _paidRewards = std::move(shownAfterwards);
    PayTool::Pay(moneyTemplateCfgId, std::move(ext), *this);
}

}   // namespace game
