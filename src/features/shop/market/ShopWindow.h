#pragma once

#include "engine/core/Clock.h"
#include "features/shop/GiftPackTool.h"
#include "features/shop/market/ShopManager.h"
#include "features/shop/market/ShopPurchases.h"
#include "features/shop/pay/PayTool.h"
#include "framework/define/SystemDefine.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"
#include "ui_common/rewards/RewardShow.h"

#include <optional>

namespace game {

class ShopView;

// The Shop tab, with one stall for each kind of goods. Other windows open it with
// `MainTabs::Open("Shop", {int(EShopModule::Gold)})`.
class ShopPresenter final : public PresenterOf<ShopView>, public IPayListener {
public:
    void OnCreated() override;
    void Open(std::optional<int> section);
    bool TakesNewArgs() const override { return true; }
    void OnUpdate(float dt) override;
    void OnClosed() override;

    void ClickGoods(const DailyShopShow& good);
    void ClickGift(const DailyShopShow& gift);
    void ClickResource(const ShopResourceCfg* row);
    void BuyChapterGift(const ShopGiftPackCfg* gift);
    // With `times` 0 it opens ten boxes if the player has the keys, otherwise one.
    void OpenTreasureBox(TreasureBoxType type, int times);
    void OpenBoxByAd(TreasureBoxType type);
    void OnReturnBtnClick();

    void OnPaySuccess(const OrderExtData& extData) override;
    void Refresh();

private:
    void AdBuyGoods(const DailyShopShow& good);
    void AdBuyGold(const ShopResourceCfg& row);
    void Pay(int moneyTemplateCfgId, std::string ext, std::vector<RewardShow> shownAfterwards = {});

    engine::Ticker _second{1, engine::Ticker::Time::Unscaled};
    std::vector<RewardShow> _paidRewards;   // of the running purchase, if the window must show them
};

class ShopView final : public ViewOf<ShopPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("ShopWin", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;
    void OnOpened() override { _resBar->Refresh(); }
    void OnUpdate(float) override { UpdateChapterArrows(); }

    void Refresh();
    void RefreshTimers();
    void OnNavigationClick(EShopModule section);
    void Scroll(float share);   // 0 is the top of the page, 1 its end

private:
    void BindBox(TreasureBoxType type);
    void RefreshBox(TreasureBoxType type);
    void RefreshDaily(EDailyShopType type);
    void RefreshResShop(ShopResType type);
    void SetChapterGift(std::vector<GiftStruct> gifts);
    void FillChapterGift(const GiftStruct& gift, engine::UiComponent& card);
    void UpdateChapterArrows();
    void RefreshNavigation();
    void OnShopScroll();
    void Choose(EShopModule section);
    float ScrollPosOf(EShopModule section) const;
    engine::UiComponent& Stall(std::string_view name) const { return _page->Get<engine::UiComponent>(name); }
    engine::UiComponent& BoxPanel(TreasureBoxType type) const;

    engine::UiComponent* _page = nullptr;
    engine::List* _giftList = nullptr;
    engine::UiObject *_giftLeft = nullptr, *_giftRight = nullptr;
    std::vector<GiftStruct> _chapterGifts;
    std::optional<ResourcesBar> _resBar;
};

}   // namespace game
