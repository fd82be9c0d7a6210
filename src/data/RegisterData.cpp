#include "data/RegisterData.h"

#include "data/PlayerManager.h"
#include "data/SimDataManager.h"
#include "framework/manager/GameModuleManager.h"

namespace game {

void RegisterData() {
    GameModuleManager::Register<PlayerManager>();
    GameModuleManager::Register<SimDataManager>();
}

}   // namespace game
