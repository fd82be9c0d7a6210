// How the game's events advance the tasks.

#include "data/player/PlayerManager.h"
#include "features/task/TaskKinds.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "tables/TaskCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/unlock/PlayerSystemUnlock.h"

#include <algorithm>

namespace game {

namespace {

using enum SubTaskType;
using TaskTool::KindOf;

bool IsCarnivalRunning() {
    const int64_t start = PlayerManager::Ins().GetActivityStartTime(int(PlayerSystemUnlock::ServerLaunchCarnival));
    return start + GameConfig::ActivitySwitch::CarnivalTaskDuration * engine::SecondsPerDay >
           TimeManager::GetCurSeconds();
}

}   // namespace

void TaskManager::InitEvents() {
    for (const TaskType kind : engine::ValuesOf<TaskType>())
        if (const TaskKind::Listener& listen = GetTaskKind(kind).Event)
            _events.Keep(listen([this, kind](const TaskKind::Rule& rule) { UpdateTaskProgress(kind, rule); }));
    _events.Keep(ZaveDedi::EventMgr().Add(EventConfig::SystemUnlockFirst,
                                          [this](const SystemFirstUnlock& feature) { OnFuncUnlock(feature.Name); }));
    _events.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResCost, [this] { _mustRecount = true; }));
}

// A task that has become impossible lowers the target of the "all tasks" task, which may complete it. This waits for
// the end of the frame's taps, since a price is taken before its goods count.
void TaskManager::OnFrame() {
    CheckSevenDay();
    if (std::exchange(_mustRecount, false))
        UpdateTaskProgress(TaskType::AllPeriodTask, [](int, int, int64_t done) { return done; });
}

void TaskManager::UpdateTaskProgress(TaskType kind, const TaskKind::Rule& rule) {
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

void TaskManager::RefreshTaskProgress(SubTaskType type, int taskID, int64_t progress) {
    const NewTaskStruct* stored = TasksOf(type).Find(taskID);
    if (!stored || stored->IsCompleted == 1) return;
    const int target = TaskTool::GetTaskMaxProgress(GetRow<TaskCfg>(taskID));
    if (progress <= stored->Progress && progress < target) return;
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
            completed += task.IsCompleted == 1;
    }
    if (!all) return;
    const int target = TaskTool::GetTaskMaxProgress(GetRow<TaskCfg>(all->TaskID));
    all->Progress = std::min(completed, target);
    all->IsCompleted = completed >= target;
    all->IsNew = 0;
    Store(type, *all);
}

}   // namespace game
