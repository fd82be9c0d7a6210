// Where the "Go" button of each kind of task leads.

#include "data/hero/HeroTool.h"
#include "features/level/challenge/ChallengeTagWindow.h"
#include "features/progress/tech/TechLadder.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "features/task/PeriodicTaskWindow.h"
#include "features/task/SevenDayTaskWindow.h"
#include "features/task/TaskTool.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "tables/TaskCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <optional>

namespace game::TaskTool {

namespace {

using enum TaskType;

// Names the feature that must be unlocked before a kind of task can be done. Kinds that fall to
// the default depend on none, and GetTaskIsUnlock then reports them as unlocked.
std::optional<PlayerSystemUnlock> FeatureOf(TaskType kind) {
    switch (kind) {
        case BuyShopGoods:
        case OpenTreasureBox:
        case GoldCost:
        case DiamondCost:
            return PlayerSystemUnlock::Shop;
        case PowerUpgrade:
            return PlayerSystemUnlock::Power;
        case DailyChallenge:
            return PlayerSystemUnlock::FightDay;
        case PastWars:
            return PlayerSystemUnlock::FightPastChallenge;
        case ActivateTree:
        case FruitAttach:
        case FruitCompose:
            return PlayerSystemUnlock::DivineTree;
        default:
            return std::nullopt;
    }
}

// Switches the tab of the main window. If that window doesn't exist, nothing happens.
void OpenTab(EMainBtnTag tab) {
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->BottomTagChange(tab, true);
}

void OpenShop(EShopModule section) { MainTabs::Open("Shop", {int(section)}); }

}   // namespace

bool GetTaskIsUnlock(TaskType kind, bool isShowTips) {
    const auto feature = FeatureOf(kind);
    if (!feature) return true;
    SystemUnlockManager& unlocks = SystemUnlockManager::Ins();
    // Lists ask silently; a tap asks with isShowTips, so that the player is told why nothing
    // opens.
    return isShowTips ? unlocks.CheckOrTell(*feature) : unlocks.CheckSystemUnlock(*feature);
}

// The feature's lock comes first and holds even for a completed task. After that, only an
// unfinished daily task can still be closed.
bool IsTaskOpen(SubTaskType type, int taskId, bool isCompleted) {
    const TaskType kind = KindOf(GetRow<TaskCfg>(taskId));
    if (!GetTaskIsUnlock(kind)) return false;
    if (type != SubTaskType::DailyTask || isCompleted) return true;
    // An unfinished daily PowerUpgrade task is open only while TechLadder shows a red dot, and
    // HeroUpgradeTimes only while CheckHeroBtnState is true. Other kinds are open at this point.
    if (kind == PowerUpgrade) return TechLadder::HasRedDot();
    return kind != HeroUpgradeTimes || HeroTool::CheckHeroBtnState();
}

void Skip(int taskId, SubTaskType type) {
    const TaskType kind = KindOf(GetRow<TaskCfg>(taskId));
    // This must come before the windows are hidden: when the feature is locked, the player gets
    // the tip and the task window stays open.
    if (!GetTaskIsUnlock(kind, true)) return;
    // A main task opens no place, yet still goes on to the hiding below, where it takes the branch
    // of the first-week window.
    if (type != SubTaskType::MainTask) SkipOther(kind);
    if (type == SubTaskType::DailyTask || type == SubTaskType::WeeklyTask)
        HideWindow<PeriodicTaskPresenter>();
    else
        HideWindow<SevenDayTaskPresenter>();
}

// Opens the place for a kind without closing any window, which is left to Skip. There is no
// default, so a kind missing from the switch would silently do nothing.
void SkipOther(TaskType kind) {
    switch (kind) {
        case Level:
        case LevelLayer:
        case Challenge:
        case KillMonster:
        case ConsumeTicket:
            return OpenTab(EMainBtnTag::Combat);
        case HeroUpgrade:
        case HeroUpgradeTimes:
        case CumulativeHeroLevel:
        case HeroCompose:
            return OpenTab(EMainBtnTag::Hero);
        case PowerUpgrade:
            CityEntries::Open("Power");
            return;
        case BuyShopGoods:
        case GoldCost:
        case WatchAdvertisement:
            return OpenShop(EShopModule::DailyShop);
        case OpenTreasureBox:
            return OpenShop(EShopModule::Box);
        case DiamondCost:
            // No section is passed, unlike in OpenShop, so the choice of section is left to the
            // shop.
            MainTabs::Open("Shop", {});
            return;
        case Recharge:
        case CumulativeRechargeDays:
            // FeatureOf names no feature for these two kinds, so Skip lets them through even while
            // the shop is locked. The check here is silent: with a locked shop nothing opens and
            // no tip appears.
            if (SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Shop)) OpenShop(EShopModule::Diamond);
            return;
        case DailyChallenge:
            ShowWindow<ChallengeTagPresenter>(ChallengeView::FightDay);
            return;
        case PastWars:
            // After Skip this check has already passed. It matters when SkipOther is called
            // directly.
            if (GetTaskIsUnlock(kind, true)) ShowWindow<ChallengeTagPresenter>(ChallengeView::PastWars);
            return;
        case Patrol:
            CityEntries::Open("AFK");
            return;
        case ActivateTree:
        case FruitAttach:
        case FruitCompose:
            ShowWindow<DivineTreeDetailPresenter>(0);
            return;
        // These kinds have no place of their own. When the call comes from Skip, the button just
        // closes the task window.
        case GetItems:
        case Login:
        case AllPeriodTask:
        case HeroCombine:
            return;
    }
}

void ItemCostSkip(int itemId) {
    if (itemId != GameConfig::ItemId::RichDice) ShowWindow<BackpackPresenter>();
}

}   // namespace game::TaskTool
