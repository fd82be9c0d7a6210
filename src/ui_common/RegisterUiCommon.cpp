#include "ui_common/RegisterUiCommon.h"

#include "data/FuncPushData.h"
#include "data/ItemEffects.h"
#include "data/PlayerManager.h"
#include "data/SimDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "net/MailService.h"
#include "tables/ItemsCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"
#include "ui_common/windows/BackpackWindow.h"
#include "ui_common/windows/CommonRulesWindow.h"
#include "ui_common/windows/ConfirmDialogWindow.h"
#include "ui_common/windows/FuncPushMaskWindow.h"
#include "ui_common/windows/GoodsTipsWindow.h"
#include "ui_common/windows/PlayerInfoWindow.h"
#include "ui_common/windows/PopUpWindow.h"
#include "ui_common/windows/PropSelectWindow.h"
#include "ui_common/windows/ProsperityUpgradeWindow.h"
#include "ui_common/windows/ResLackPopWindow.h"
#include "ui_common/windows/ResPopWindow.h"
#include "ui_common/windows/RewardAnimWindow.h"
#include "ui_common/windows/RewardPopWindow.h"
#include "ui_common/windows/SeniorRewardWindow.h"
#include "ui_common/windows/TipHudWindow.h"

#include <algorithm>

namespace game {

namespace {

engine::Task<bool> OpenHarbour(engine::Args args) {
    ZaveDedi::UIMgr().ShowWindow<CityPresenter>(std::move(args));
    co_return true;
}

// What can be opened or used in the backpack.
bool HasSomethingToOpen() {
    const auto items = SimDataManager::Ins().GetAllItems();
    return std::ranges::any_of(items, [](const ItemsStruct& item) {
        namespace Type = GameConfig::ResourceType;
        return item.Config && (item.Config->Type == Type::ChipBox || item.Config->Type == Type::SelectDrop);
    });
}

// What gains set off, see ItemEffects.h.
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

    UIManager::Register<BackpackPresenter, BackpackView>();
    UIManager::Register<CityPresenter, CityView>();
    UIManager::Register<CommonRulesPresenter, CommonRulesView>();
    UIManager::Register<ConfirmDialogPresenter, ConfirmDialogView>();
    UIManager::Register<FuncPushMaskPresenter, FuncPushMaskView>();
    UIManager::Register<GoodsTipsPresenter, GoodsTipsView>();
    UIManager::Register<MainTagPresenter, MainTagView>();
    UIManager::Register<PlayerInfoPresenter, PlayerInfoView>();
    UIManager::Register<PropSelectInfoPresenter, PropSelectInfoView>();
    UIManager::Register<PropSelectPresenter, PropSelectView>();
    UIManager::Register<PopUpPresenter, PopUpView>();
    UIManager::Register<ProsperityUpgradePresenter, ProsperityUpgradeView>();
    UIManager::Register<ResLackPopPresenter, ResLackPopView>();
    UIManager::Register<ResPopPresenter, ResPopView>();
    UIManager::Register<RewardAnimPresenter, RewardAnimView>();
    UIManager::Register<RewardPopPresenter, RewardPopView>();
    UIManager::Register<SeniorRewardPresenter, SeniorRewardView>();
    UIManager::Register<TipHudPresenter, TipHudView>();

    FuncPushData::IsUnlocked() = [](std::string_view name) {
        const auto system = engine::ParseEnum<PlayerSystemUnlock>(name);
        return system && SystemUnlockManager::Ins().CheckSystemUnlockCondition(*system);
    };
    PlayerManager::Ins().IsSevenDayUnlocked = [] {
        return SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Task7Day);
    };
    MailService::SetTipFunction([](const std::string& key) { SimTools::ShowStringTipHud(key); });
    ConnectItems();
    CityEntries::Register({.Id = "Bag",
                           .List = ECityListType::Right,
                           .Open = [](engine::Args) { ZaveDedi::UIMgr().ShowWindow<BackpackPresenter>(); },
                           .HasRedDot = HasSomethingToOpen,
                           .IsShown = [] { return true; }});
    MainTabs::Register(EMainBtnTag::Combat, {.Open = OpenHarbour});
    OfferTabsToGuide();
}

}   // namespace game
