#include "features/progress/RegisterProgress.h"

#include "features/progress/chest/TreasureChestManager.h"
#include "framework/manager/GameModuleManager.h"
#include "ui_common/rewards/RewardHooks.h"

namespace game {

void RegisterProgress() {
    GameModuleManager::Register<TreasureChestManager>();
    RewardHooks& rewards = RewardHooks::Ins();
    rewards.CreateTreasureChest = [](int chestId) { TreasureChestManager::Ins().CreateTreasureChest(chestId); };
    rewards.IsTreasureChestFull = [] { return TreasureChestManager::Ins().IsTreasureChestFull(); };
}

}   // namespace game
