/*
 * Registers the hero managers and windows, and fills the function members through which rewards,
 * the match profile and the battle call hero code. Each function fetches its manager only when it
 * is called, so connecting them needs no hero data yet.
 */
#include "features/hero/RegisterHero.h"

#include "battle/core/BattleHooks.h"
#include "data/hero/HeroTool.h"
#include "data/items/ItemEffects.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/PeripheryAttrManager.h"
#include "features/hero/RegisterHeroWindows.h"
#include "framework/manager/GameModuleManager.h"
#include "net/MatchDataManager.h"
#include "net/NetHooks.h"
#include "tables/HeroCfg.h"
#include "ui_common/rewards/RewardHooks.h"

namespace game {
namespace {

using battle::CombatType;

void ConnectRewards() {
    // The answer whether the hero was new is dropped here. Code that needs it has to call the
    // manager itself.
    ItemEffects::Ins().CardExchange = [](int card, int num) {
        HeroSystemManager::Ins().CardExchange(card, num, false);
    };
    RewardHooks& rewards = RewardHooks::Ins();
    // The hero isn't a start hero, so the unlock event is sent for him.
    rewards.CreateHero = [](int hero) { HeroSystemManager::Ins().CreateHero(hero, false); };
    rewards.IsChipAvailable = [](int chip) { return HeroTool::GetAvailableHeroIds().ChipIds.Has(chip); };
}

void ConnectMatchProfile() {
    NetHooks& profile = NetHooks::Ins();
    profile.DeployedHeroes = [] { return HeroRoleManager::Ins().GetLineUp(); };
    profile.HeroAttributes = [](const HeroData& hero) {
        PeripheryAttrManager& attributes = PeripheryAttrManager::Ins();
        // The perks are collected for each hero again, so the profile doesn't depend on an earlier
        // call or an old line-up.
        attributes.CalAllHeroSkillListAttr();
        attributes.UpdateAttr(hero.Uid, hero.Lv, CombatType::Main);
        return attributes.GetAttrDict(hero.Uid);
    };
}

void ConnectBattle() {
    battle::BattleHooks& hooks = battle::BattleHooks::Ins();
    // The list carries no slot numbers. The battle can read the slot from each hero's record.
    hooks.GetAllHeroWithLocation = [] { return HeroRoleManager::Ins().GetLineUp(); };
    hooks.GetHeroDataWithCid = [](int cid) { return HeroRoleManager::Ins().GetHeroDataWithCid(cid); };
    hooks.CalAllHeroSkillListAttr = [] { PeripheryAttrManager::Ins().CalAllHeroSkillListAttr(); };
    // Unlike the profile, this uses the perks from the last CalAllHeroSkillListAttr, so that hook
    // has to run first. It returns the defaults too, where the profile leaves them out.
    hooks.GetHeroAttributes = [](const std::string& uid, int lv, CombatType type) {
        PeripheryAttrManager::Ins().UpdateAttr(uid, lv, type);
        return PeripheryAttrManager::Ins().GetAllAttrs(uid);
    };
}

}   // namespace

void RegisterHero() {
    GameModuleManager::Register<HeroSystemManager>();
    // Its Init reads the roster and creates heroes through HeroSystemManager, which is registered
    // before it.
    GameModuleManager::Register<HeroRoleManager>();
    GameModuleManager::Register<PeripheryAttrManager>();
    RegisterHeroWindows();
    ConnectRewards();
    ConnectMatchProfile();
    ConnectBattle();
}

}   // namespace game
