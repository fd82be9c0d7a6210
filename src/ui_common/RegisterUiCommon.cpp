#include "ui_common/RegisterUiCommon.h"

#include "data/blocks/FuncPushData.h"
#include "data/items/ItemEffects.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerHooks.h"
#include "data/player/PlayerManager.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "net/MailService.h"
#include "net/NetHooks.h"
#include "tables/ItemsCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/dialogs/CommonRulesWindow.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/dialogs/FuncPushMaskWindow.h"
#include "ui_common/dialogs/PopUpWindow.h"
#include "ui_common/dialogs/TipHudWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/items/GoodsTipsWindow.h"
#include "ui_common/items/PropSelectWindow.h"
#include "ui_common/items/ResLackPopWindow.h"
#include "ui_common/items/ResPopWindow.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/profile/PlayerInfoWindow.h"
#include "ui_common/profile/ProsperityUpgradeWindow.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/rewards/RewardAnimWindow.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {

namespace {

engine::Task<bool> OpenHarbour(engine::Args) {
    ShowWindow<CityPresenter>();
    co_return true;
}

// Whether anything in the backpack can be opened or used.
bool HasSomethingToOpen() {
    const auto items = SimDataManager::Ins().GetAllItems();
    return std::ranges::any_of(items, [](const ItemsStruct& item) {
        namespace Type = GameConfig::ResourceType;
        return item.Config && (item.Config->Type == Type::ChipBox || item.Config->Type == Type::SelectDrop);
    });
}

// Fills the hooks of ItemEffects.h.
void ConnectItems() {
    ItemEffects& effects = ItemEffects::Ins();
    effects.RollBag = [](int bag, std::string_view) {
        RewardMap rewards;
        DropBag::Of(bag).Roll(rewards);
        std::vector<ItemsStruct> found;
        for (const auto& [id, count] : rewards) found.push_back({.Id = id, .Num = count});
        return found;
    };
    effects.GrantOther = [](int id, std::string_view reason) { RewardTools::ReceiveCommonItem(id, reason, 1); };
    effects.ShowSeniorReward = [](int id) { ShowSeniorRewardTool::ShowSeniorReward(id); };
    effects.Fly = ShowRewardFlight;
    effects.PayLevels = PayLevels;
}

}   // namespace

void RegisterUiCommon() {
    GameModuleManager::Register<RedDotManager>();
    GameModuleManager::Register<SystemUnlockManager>();
    GameModuleManager::Register<FuncPushManager>();

    UIManager::Register<BackpackPresenter>();
    UIManager::Register<CityPresenter>();
    UIManager::Register<CommonRulesPresenter>();
    UIManager::Register<ConfirmDialogPresenter>();
    UIManager::Register<FuncPushMaskPresenter>();
    UIManager::Register<GoodsTipsPresenter>();
    UIManager::Register<MainTagPresenter>();
    UIManager::Register<PlayerInfoPresenter>();
    UIManager::Register<PropSelectInfoPresenter>();
    UIManager::Register<PropSelectPresenter>();
    UIManager::Register<PopUpPresenter>();
    UIManager::Register<ProsperityUpgradePresenter>();
    UIManager::Register<ResLackPopPresenter>();
    UIManager::Register<ResPopPresenter>();
    UIManager::Register<RewardAnimPresenter>();
    UIManager::Register<RewardPopPresenter>();
    UIManager::Register<SeniorRewardPresenter>();
    UIManager::Register<TipHudPresenter>();

    PlayerHooks::Ins().MeetsUnlockCondition = [](std::string_view name) {
        const auto system = engine::ParseEnum<PlayerSystemUnlock>(name);
        return system && SystemUnlockManager::Ins().CheckSystemUnlockCondition(*system);
    };
    PlayerHooks::Ins().IsSevenDayUnlocked = [] {
        return SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Task7Day);
    };
    NetHooks::Ins().ShowTip = [](const std::string& key) { SimTools::ShowStringTipHud(key); };
    ConnectItems();
    CityEntries::Register({.Id = "Bag",
                           .List = ECityListType::Right,
                           .Open = [](engine::Args) { ShowWindow<BackpackPresenter>(); },
                           .HasRedDot = HasSomethingToOpen,
                           .IsShown = [] { return true; }});
    MainTabs::Register(EMainBtnTag::Combat, {.Open = OpenHarbour});
    OfferTabsToGuide();
    CommonTools::AddGuideSight("City", "GetMainTaskGuide", "OnMainTaskClickGuide", "Com_MainTask");
    CommonTools::AddGuideButton("ProsperityUpgrade", "GetExitBtn", "OnExitBtnClick", "ActMain/text_exit", "btn_mask");
}

}   // namespace game
