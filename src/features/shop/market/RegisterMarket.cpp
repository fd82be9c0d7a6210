#include "features/shop/market/RegisterMarket.h"

#include "engine/core/task/Wait.h"
#include "features/guide/GuideManager.h"
#include "features/shop/market/ShopBoxDetailWindow.h"
#include "features/shop/market/ShopPopWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "ui_common/city/BackToMainView.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game {

namespace {

engine::Task<bool> OpenTab(engine::Args args) {
    ZaveDedi::UIMgr().ShowWindowWithType(typeid(ShopPresenter), std::move(args));
    co_return true;
}

// For the pop-up about missing items.
engine::Task<> GoToSection(EShopModule section) {
    if (!SystemUnlockManager::Ins().CheckOrTell(PlayerSystemUnlock::Shop)) co_return;
    PopUpTools::BackToMainView();
    constexpr double closingMs = 20;
    co_await engine::Delay(closingMs);
    // The city's other pop-ups come first. After the last one, the tutorial may have begun. It needs the Battle tab.
    co_await engine::Until([] { return !FuncPushManager::Ins().IsRunning(); });
    if (!GuideManager::Ins().IsRunning()) MainTabs::Open("Shop", {int(section)});
}

}   // namespace

void RegisterMarket() {
    GameModuleManager::Register<ShopManager>();
    UIManager::Register<ShopPresenter>();
    UIManager::Register<ShopPopPresenter>();
    UIManager::Register<ShopBoxDetailPresenter>();
    ShopView::OfferToGuide();
    ShopPopView::OfferToGuide();
    PayTool::RegisterDelivery(GameConfig::Purchase::Type::Shop, ShopPurchases::Delivery);
    PayTool::RegisterDelivery(GameConfig::Purchase::Type::ShopDailyGift, ShopPurchases::Delivery);

    MainTabs::Register(EMainBtnTag::Shop, {.System = "Shop", .Open = OpenTab, .Windows = {typeid(ShopPresenter)}});
    RedDotManager::Ins().Register("Shop", nullptr, [] { return ShopManager::Ins().IsShowShopRedDot(); });
    // The numbers of ItemsCfg::Obtain.
    PopUpTools::RegisterSkipType(1, [] { return GoToSection(EShopModule::Diamond); });
    PopUpTools::RegisterSkipType(2, [] { return GoToSection(EShopModule::Gold); });
    PopUpTools::RegisterSkipType(3, [] { return GoToSection(EShopModule::Key); });
}

}   // namespace game
