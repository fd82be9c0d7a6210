#include "features/hero/RegisterHero.h"

#include "data/items/ItemEffects.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/manager/GameModuleManager.h"
#include "tables/HeroCfg.h"
#include "ui_common/rewards/RewardHooks.h"

namespace game {

void RegisterHero() {
    GameModuleManager::Register<HeroSystemManager>();
    ItemEffects::Ins().CardExchange = [](int card, int num) {
        const bool isNew = HeroSystemManager::Ins().CardExchange(card, num, false);
        if (isNew) ItemEffects::Ins().ShowSeniorReward(HeroSystemManager::FindHeroCfgByCardId(card)->ID);
    };
    RewardHooks& rewards = RewardHooks::Ins();
    rewards.CreateHero = [](int hero) { HeroSystemManager::Ins().CreateHero(hero, false); };
    rewards.IsChipAvailable = [](int chip) { return HeroSystemManager::Ins().IsChipAvailable(chip); };
}

}   // namespace game
