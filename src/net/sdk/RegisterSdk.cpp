#include "net/sdk/RegisterSdk.h"

#include "data/player/PlayerHooks.h"
#include "data/player/SettingManager.h"
#include "engine/scene/ComponentKinds.h"
#include "framework/ui/UIManager.h"
#include "net/sdk/KitPayWindow.h"
#include "net/sdk/KitTestSuiteWindow.h"
#include "net/sdk/KitVideoWindow.h"
#include "net/sdk/Reporting.h"
#include "net/sdk/ZKGSDK.h"

namespace game {

void RegisterSdk() {
    PlayerHooks::Ins().SetSdkLanguage = [](const std::string& language) { ZKGSDK::Ins().SetLanguage(language); };
    engine::ComponentKinds::Add<PerfSceneMarker>();
    UIManager::Register<KitPayPresenter>();
    UIManager::Register<KitTestSuitePresenter>();
    UIManager::Register<KitVideoPresenter>();
}

}   // namespace game
