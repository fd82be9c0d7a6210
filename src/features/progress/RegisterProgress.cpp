#include "features/progress/RegisterProgress.h"

#include "features/progress/chest/BoxRewardWindow.h"
#include "features/progress/chest/TreasureChestDetailWindow.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/progress/chest/TreasureChestWindow.h"
#include "features/progress/tech/TechnologyPopWindow.h"
#include "features/progress/tech/TechnologyWindow.h"
#include "features/progress/tree/DivineFruitDetailWindow.h"
#include "features/progress/tree/DivineFruitMixWindow.h"
#include "features/progress/tree/DivineFruitRefineWindow.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/progress/tree/DivineTreeWindow.h"
#include "framework/manager/GameModuleManager.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/rewards/RewardHooks.h"
#include "ui_common/tools/ClassFuncs.h"

namespace game {

namespace {

void RegisterChests() {
    GameModuleManager::Register<TreasureChestManager>();
    RewardHooks& rewards = RewardHooks::Ins();
    rewards.CreateTreasureChest = [](int chestId) { TreasureChestManager::Ins().CreateTreasureChest(chestId); };
    rewards.IsTreasureChestFull = [] { return TreasureChestManager::Ins().IsTreasureChestFull(); };

    UIManager::Register<TreasureChestPresenter>();
    UIManager::Register<TreasureChestDetailPresenter>();
    UIManager::Register<BoxRewardPresenter>();
    MainTabs::AddWindow<TreasureChestPresenter>(EMainBtnTag::Combat);
    TreasureChestView::OfferToGuide();
    TreasureChestDetailView::OfferToGuide();
    BoxRewardView::OfferToGuide();
}

// The technologies have no button in the city. Tasks open them through this entry.
void RegisterTechnologies() {
    UIManager::Register<TechnologyPresenter>();
    UIManager::Register<TechnologyPopPresenter>();
    MainTabs::CloseOnTabTap<TechnologyPresenter>();
    CityEntries::Register({.Id = "Power",
                           .Open = [](engine::Args) { ShowWindow<TechnologyPresenter>(); },
                           .HasRedDot = TechLadder::HasRedDot,
                           .IsShown = [] { return false; }});
    TechnologyView::OfferToGuide();
    TechnologyPopView::OfferToGuide();
}

// Dormant: its unlock row never opens, and it has no button.
void RegisterDivineTree() {
    GameModuleManager::Register<DivineTreeManager>();
    UIManager::Register<DivineTreePresenter>();
    UIManager::Register<DivineTreeDetailPresenter>();
    UIManager::Register<DivineFruitDetailPresenter>();
    UIManager::Register<DivineFruitMixPresenter>();
    UIManager::Register<DivineFruitRefinePresenter>();
    MainTabs::CloseOnTabTap<DivineTreePresenter>();
    CommonTools::AddClassFunc("DivineFruitDetail", "GetActionObj",
                              [](BaseView& view, const engine::Args&) { return &view.Part("action"); });
    CityEntries::Register(
        {.Id = "DivineTree",
         .Open = [](engine::Args) { ShowWindow<DivineTreePresenter>(); },
         .HasRedDot = [] { return DivineTreeManager::Ins().GetMainRedDotType() != ERedDotType::Hide; },
         .IsShown = [] { return false; }});
}

}   // namespace

void RegisterProgress() {
    RegisterChests();
    RegisterTechnologies();
    RegisterDivineTree();
}

}   // namespace game
