#include "framework/RegisterFramework.h"

#include "framework/asset/SimCacheManager.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "framework/window/NetworkPromptWindow.h"
#include "framework/window/SwitchSceneWindow.h"
#include "framework/window/WaittingWindow.h"

namespace game {

void RegisterFramework() {
    GameModuleManager::Register<SimCacheManager>();

    UIManager::Register<NetworkPromptWinPresenter, NetworkPromptWinView>();
    UIManager::Register<SwitchScenePresenter, SwitchSceneView>();
    UIManager::Register<WaittingPresenter, WaittingView>();
}

}   // namespace game
