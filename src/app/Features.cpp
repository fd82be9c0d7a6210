#include "app/Features.h"

#include "app/LoadingWindow.h"
#include "data/SettingManager.h"
#include "framework/RegisterFramework.h"
#include "framework/manager/GameModuleManager.h"

namespace game {

void RegisterFeatures() {
    UIManager::Register<LoadingPresenter, LoadingView>();
    RegisterFramework();
    GameModuleManager::Register<SettingManager>();
}

}   // namespace game
