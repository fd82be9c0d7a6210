#include "features/activity/RegisterActivity.h"

#include "features/activity/ActivityHubWindows.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftWindow.h"
#include "features/activity/pass/ActiveSeasonPassWindow.h"
#include "features/activity/treasure/ActiveFindTreasureWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"

namespace game {

void RegisterActivity() {
    GameModuleManager::Register<OperationActivityManager>();
    UIManager::Register<ActiveSumPresenter>();
    UIManager::Register<ActiveTagPresenter>();
    UIManager::Register<ActiveFindTreasurePresenter>();
    UIManager::Register<ActiveSeasonPassPresenter>();
    UIManager::Register<EndlessGiftPresenter>();
    PayTool::RegisterDelivery(GameConfig::Purchase::Type::ActiveSeasonPass, ActiveSeasonPassPresenter::Delivery,
                              ActiveSeasonPassPresenter::WaitsForNextPass);
    PayTool::RegisterDelivery(GameConfig::Purchase::Type::EndlessGift, EndlessGiftPresenter::Delivery);
}

}   // namespace game
