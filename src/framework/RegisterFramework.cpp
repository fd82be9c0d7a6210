#include "framework/RegisterFramework.h"

#include "framework/asset/SimCacheManager.h"
#include "framework/language/LanguageManager.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "framework/window/NetworkPromptWindow.h"
#include "framework/window/SwitchSceneWindow.h"
#include "framework/window/WaittingWindow.h"

namespace game {

void RegisterFramework() {
    GameModuleManager::Register<LanguageManager>();
    GameModuleManager::Register<SimCacheManager>();
    GameModuleManager::Register<SoundManager>();
    GameModuleManager::Register<TimeManager>();

    UIManager::Register<NetworkPromptWinPresenter>();
    UIManager::Register<SwitchScenePresenter>();
    UIManager::Register<WaittingPresenter>();
}

}   // namespace game
