#include "features/shop/RegisterShop.h"

#include "battle/core/BattleHooks.h"
#include "features/shop/ADTool.h"
#include "features/shop/AdvertisementWindow.h"
#include "framework/ui/UIManager.h"

namespace game {

void RegisterShop() {
    UIManager::Register<AdvertisementPresenter>();
    battle::BattleHooks::Ins().ShowAd = ADTool::ShowRewardedVideo;
}

}   // namespace game
