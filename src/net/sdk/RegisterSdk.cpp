#include "net/sdk/RegisterSdk.h"

#include "framework/ui/UIManager.h"
#include "net/sdk/KitPayWindow.h"
#include "net/sdk/KitVideoWindow.h"

namespace game {

void RegisterSdk() {
    UIManager::Register<KitPayPresenter, KitPayView>();
    UIManager::Register<KitVideoPresenter, KitVideoView>();
}

}   // namespace game
