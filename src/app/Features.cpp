#include "app/Features.h"

#include "app/LoadingWindow.h"
#include "data/RegisterData.h"
#include "features/hero/RegisterHero.h"
#include "features/progress/RegisterProgress.h"
#include "framework/RegisterFramework.h"
#include "framework/manager/GameModuleManager.h"
#include "net/MatchDataManager.h"
#include "net/sdk/RegisterSdk.h"
#include "ui_common/RegisterUiCommon.h"

namespace game {

void RegisterFeatures() {
    UIManager::Register<LoadingPresenter>();
    RegisterFramework();
    RegisterData();
    GameModuleManager::Register<MatchDataManager>();
    RegisterSdk();
    RegisterUiCommon();
    RegisterHero();
    RegisterProgress();
}

}   // namespace game
