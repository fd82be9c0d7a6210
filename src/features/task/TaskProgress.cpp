// How the game's events advance the tasks.

#include "data/hero/HeroTool.h"
#include "data/player/PlayerManager.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/HeroCfg.h"
#include "tables/TaskCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/unlock/PlayerSystemUnlock.h"

#include <algorithm>

namespace game {

namespace {

using enum SubTaskType;
using TaskTool::KindOf;
namespace ItemId = GameConfig::ItemId;

int64_t AmountOf(const OnTaskItemsChanged& change, int item) {
    int64_t amount = 0;
    for (const ItemsStruct& each : change.resList) amount += each.Id == item ? std::max(each.Num, 0) : 0;
    return amount;
}

// How many of the composed fruits or heroes have at least this quality.
template <class Row>
int64_t ComposedFrom(const engine::OrderedMap<int, int>& result, int quality) {
    int64_t amount = 0;
    for (const auto& [id, count] : result) amount += GetRow<Row>(id).Quality >= quality ? count : 0;
    return amount;
}

bool IsCarnivalRunning() {
    const int64_t start = PlayerManager::Ins().GetActivityStartTime(int(PlayerSystemUnlock::ServerLaunchCarnival));
    return start + GameConfig::ActivitySwitch::CarnivalTaskDuration * engine::SecondsPerDay >
           TimeManager::GetCurSeconds();
}

}   // namespace

void TaskManager::InitEvents() {
    using enum TaskType;
    const auto on = [this](auto event, auto handler) { _events.Keep(ZaveDedi::EventMgr().Add(event, handler)); };

    // Each of these events counts as one.
    const std::pair<engine::EventId<>, TaskType> countedEvents[] = {
        {EventConfig::OnPowerUpgrade, PowerUpgrade},
        {EventConfig::OnTaskChallenge, Challenge},
        {EventConfig::OnBuyShopGoods, BuyShopGoods},
        {EventConfig::OnLogin, Login},
        {EventConfig::OnWatchAdvertisement, WatchAdvertisement},
        {EventConfig::OnDailyChallenge, DailyChallenge},
        {EventConfig::OnPatrol, Patrol},
        {EventConfig::OnHeroCombine, HeroCombine}};
    for (const auto& [event, kind] : countedEvents) on(event, [this, kind] { AddProgress(kind, 1); });

    on(EventConfig::OnKillMonster, [this](const OnKillMonster& kills) { AddProgress(KillMonster, kills.Num); });
    on(EventConfig::OnResCost, [this](const OnTaskItemsChanged& cost) {
        AddProgress(GoldCost, AmountOf(cost, ItemId::Gold));
        AddProgress(DiamondCost, AmountOf(cost, ItemId::Diamond));
        AddProgress(ConsumeTicket, AmountOf(cost, ItemId::Ticket));
    });
    on(EventConfig::OnTaskGetItem, [this](const OnTaskItemsChanged& gain) {
        UpdateTaskProgress(GetItems, [&](int item, int, int64_t done) { return done + AmountOf(gain, item); });
    });
    on(EventConfig::OnPartUpgrade, [this](const OnHeroUpgrade& hero) {
        const auto fits = [&](int camp) { return camp == 0 || camp == hero.CampType; };
        UpdateTaskProgress(HeroUpgrade, [&](int camp, int, int64_t) { return fits(camp) ? hero.Lv : 0; });
        UpdateTaskProgress(HeroUpgradeTimes,
                           [&](int, int camp, int64_t done) { return done + (fits(camp) ? hero.Times : 0); });
        UpdateTaskProgress(CumulativeHeroLevel,
                           [](int heroes, int, int64_t) { return HeroTool::GetCumulativeHeroLevel(heroes); });
    });
    on(EventConfig::OnOpenTreasureBox, [this](const OnOpenTreasureBox& boxes) {
        UpdateTaskProgress(OpenTreasureBox, [&](int, int kind, int64_t done) {
            return done + (TaskTool::CountsBox(kind, boxes.BoxType) ? boxes.OpenTimes : 0);
        });
    });
    on(EventConfig::OnRecharge, [this](const OnRecharge& payment) {
        AddProgress(Recharge, payment.Amount);
        UpdateTaskProgress(CumulativeRechargeDays, [&](int cents, int, int64_t) {
            return TaskTool::GetCumulativeRechargeDays(cents, payment.Amount);
        });
    });
    on(EventConfig::OnTaskLevelFinish, [this](const OnTaskLevelFinish& end) {
        const auto hasPassed = [&](int level) { return end.IsWin == 1 && end.LevelID >= level; };
        UpdateTaskProgress(Level, [&](int level, int, int64_t) { return hasPassed(level); });
        UpdateTaskProgress(LevelLayer, [&](int level, int layer, int64_t) {
            return hasPassed(level) || (end.LevelID == level && end.Layer > layer);
        });
    });
    on(EventConfig::OnPastWarsWin, [this](const OnPastWarsWin& win) {
        UpdateTaskProgress(PastWars,
                           [&](int war, int stage, int64_t) { return win.Chpater == war && win.Level == stage; });
    });
    on(EventConfig::OnFruitChange, [this] {
        const DivineTreeManager& trees = DivineTreeManager::Ins();
        UpdateTaskProgress(FruitAttach,
                           [&](int, int quality, int64_t) { return trees.GetAttachedFruitNumByQuality(quality); });
        UpdateTaskProgress(ActivateTree, [&](int, int skills, int64_t) { return trees.GetActivateTreeNum(skills); });
    });
    on(EventConfig::OnFruitCompose, [this](const OnFruitCompose& fruits) {
        UpdateTaskProgress(FruitCompose, [&](int, int quality, int64_t done) {
            return done + ComposedFrom<DivineTreeFruitCfg>(fruits.Result, quality);
        });
    });
    on(EventConfig::OnHeroCompose, [this](const OnHeroCompose& heroes) {
        UpdateTaskProgress(HeroCompose, [&](int, int quality, int64_t done) {
            return done + ComposedFrom<HeroCfg>(heroes.Result, quality);
        });
    });
    on(EventConfig::SystemUnlockFirst, [this](const SystemFirstUnlock& feature) { OnFuncUnlock(feature.Name); });
}

void TaskManager::UpdateTaskProgress(TaskType kind, const Rule& rule) {
    for (const SubTaskType type :
         {MainTask, DailyTask, WeeklyTask, RichTempleTask, Carnival, SevenDayTask, SevenDayWelfare}) {
        if (type == Carnival && !IsCarnivalRunning()) continue;
        if ((type == SevenDayTask || type == SevenDayWelfare) && _secondsLeft < 0) continue;
        for (const int id : TasksOf(type).Keys()) {
            const TaskCfg* row = FindRow<TaskCfg>(id);   // an old block may hold a task that is gone
            if (!row || KindOf(*row) != kind) continue;
            const int done = TasksOf(type).Get(id).Progress;
            RefreshTaskProgress(type, id, rule(TaskTool::Param(*row, 0), TaskTool::Param(*row, 1), done));
        }
    }
}

void TaskManager::AddProgress(TaskType kind, int64_t amount) {
    if (amount > 0) UpdateTaskProgress(kind, [amount](int, int, int64_t done) { return done + amount; });
}

void TaskManager::RefreshTaskProgress(SubTaskType type, int taskID, int64_t progress) {
    const NewTaskStruct* stored = TasksOf(type).Find(taskID);
    if (!stored || stored->IsCompleted == 1 || progress <= stored->Progress) return;
    const int target = TaskTool::GetTaskMaxProgress(GetRow<TaskCfg>(taskID));
    NewTaskStruct task = *stored;
    task.Progress = int(std::min<int64_t>(progress, target));
    task.IsCompleted = progress >= target;
    Store(type, task);
    ZaveDedi::EventMgr().Send(EventConfig::OnTaskRedPointEvent);
    if (task.IsCompleted == 1) OnPeriodTaskFinish(type);
}

void TaskManager::OnPeriodTaskFinish(SubTaskType period) {
    if (period != DailyTask && period != WeeklyTask) return;
    UpdateTaskProgress(TaskType::AllPeriodTask,
                       [period](int counted, int, int64_t done) { return done + (counted == int(period)); });
}

void TaskManager::OnFuncUnlock(std::string_view feature) {
    if (feature == "Task7Day") {
        InitSevenDayTimer();
        CreateSevenDayTask();
    }
    if (feature == "TaskDay") {
        for (const SubTaskType type : {DailyTask, WeeklyTask})
            if (TasksOf(type).empty()) SetPeriodicTask(type);
    } else {
        CheckAllPeriodTask(DailyTask);
    }
    // The city has handled the event before this, when the tasks were missing.
    CityEntries::Refresh("TaskDay");
    CityEntries::Refresh("Task7Day");
}

// A new feature unlocks its tasks, and so raises the target of the "all tasks" task. That may undo its completion.
void TaskManager::CheckAllPeriodTask(SubTaskType type) {
    std::optional<NewTaskStruct> all;
    int completed = 0;
    for (const auto& [id, task] : TasksOf(type)) {
        if (!all && KindOf(GetRow<TaskCfg>(id)) == TaskType::AllPeriodTask)
            all = task;
        else
            completed += task.IsCompleted;
    }
    if (!all) return;
    const int target = TaskTool::GetTaskMaxProgress(GetRow<TaskCfg>(all->TaskID));
    all->Progress = std::min(completed, target);
    all->IsCompleted = completed >= target;
    all->IsNew = 0;
    Store(type, *all);
}

}   // namespace game
