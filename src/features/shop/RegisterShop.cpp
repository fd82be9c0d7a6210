#include "features/shop/RegisterShop.h"

#include "battle/core/BattleHooks.h"
#include "engine/core/Callback.h"
#include "features/shop/ADTool.h"
#include "features/shop/AdvertisementWindow.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "features/shop/market/RegisterMarket.h"
#include "features/shop/offers/RegisterOffers.h"
#include "features/shop/pay/OrderManager.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"

namespace game {

void RegisterShop() {
    GameModuleManager::Register<OrderManager>();
    RegisterMarket();
    RegisterMonthCards();
    RegisterOffers();
    UIManager::Register<AdvertisementPresenter>();
    battle::BattleHooks::Ins().ShowAd = [](std::string info, engine::Callback<void()> onRewarded) {
        ADTool::CheckOrShowAdConfirmDialog(std::move(info), std::move(onRewarded));
    };
}

}   // namespace game
