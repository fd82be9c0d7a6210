/*
 * Turns rows of the task tables into answers about one task, and keeps no state of its own: the
 * lookups scan their table on each call. KindOf and Param take the kind and its numbers from a
 * row, and GetTaskKind supplies what that kind means: its target, starting progress, feature and
 * destination. The id lists hold only tasks that have a TaskCfg row, so callers can fetch that row
 * afterwards. For the "Go" button, Skip checks the lock, lets SkipOther open the place and then
 * hides the task window.
 */
#include "features/task/TaskTool.h"

#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "features/task/PeriodicTaskWindow.h"
#include "features/task/SevenDayTaskWindow.h"
#include "features/task/TaskKinds.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/TaskCfg.h"
#include "tables/TaskDailyWeeklyCfg.h"
#include "tables/TaskSevenDayCfg.h"
#include "tables/TaskStageRewardCfg.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game::TaskTool {

using engine::Log;
using engine::LogLevel;

// The number is cast as it stands, so MissionType in the table has to be a value of TaskType.
TaskType KindOf(const TaskCfg& task) { return TaskType(task.MissionType); }

// Callers ask for two numbers whatever the kind, while a row may list fewer. A row with {5} gives
// 5 for index 0 and 0 for index 1.
int Param(const TaskCfg& task, size_t index) { return index < task.Paragram.size() ? task.Paragram[index] : 0; }

// A table pack may have dropped a task and still list it. These two leave it out.
std::vector<int> GetTaskIDsByType(SubTaskType type) {
    std::vector<int> ids;
    for (const TaskDailyWeeklyCfg& row : AllRows<TaskDailyWeeklyCfg>())
        if (row.TaskType == int(type) && FindRow<TaskCfg>(row.TaskID)) ids.push_back(row.TaskID);
    return ids;
}

// The day isn't limited here: one that the table doesn't list gives an empty result.
// GetSevenDayTaskData caps it at 7 before calling.
std::vector<int> GetSevenTask(int day) {
    std::vector<int> ids;
    for (const TaskSevenDayCfg& row : AllRows<TaskSevenDayCfg>())
        if (row.Day == day && FindRow<TaskCfg>(row.TaskID)) ids.push_back(row.TaskID);
    return ids;
}

// Both the type and the id must match, so a task listed only as weekly isn't found as a daily one.
// Callers have to handle null.
const TaskDailyWeeklyCfg* GetPeriodicCfg(SubTaskType type, int taskID) {
    for (const TaskDailyWeeklyCfg& row : AllRows<TaskDailyWeeklyCfg>())
        if (row.TaskType == int(type) && row.TaskID == taskID) return &row;
    Log(LogLevel::Error, "没有找到类型", type, ",taskID", taskID, "的任务");
    return nullptr;
}

const TaskSevenDayCfg* GetSevenTaskCfg(int taskID) {
    for (const TaskSevenDayCfg& row : AllRows<TaskSevenDayCfg>())
        if (row.TaskID == taskID) return &row;
    Log(LogLevel::Error, "没有找到七日任务taskID", taskID, "的任务");
    return nullptr;
}

// The position of a box in this result is its index everywhere else, including in the stored flags
// of opened boxes. Reordering the rows of a type would therefore attach old flags to other boxes.
// Each matching row needs at least two numbers in TaskActivityPoint, as the second is the
// threshold.
std::vector<TaskBox> GetActivityRewards(SubTaskType type) {
    std::vector<TaskBox> boxes;
    for (const TaskStageRewardCfg& row : AllRows<TaskStageRewardCfg>())
        if (row.TaskType == int(type))
            boxes.push_back({row.TaskActivityPoint[1], row.TaskActivityDrop, row.TaskActivityIcon == 1});
    return boxes;
}

int GetPointsItem(SubTaskType type) {
    if (type == SubTaskType::DailyTask) return GameConfig::ItemId::DailyActivity;
    if (type == SubTaskType::SevenDayTask) return GameConfig::ItemId::SevenDayActivity;
    // Every type other than the daily and the first-week tasks ends up with the weekly points.
    return GameConfig::ItemId::WeeklyActivity;
}

int GetTaskMaxProgress(const TaskCfg& task) { return GetTaskKind(KindOf(task)).Target(Param(task, 0), Param(task, 1)); }

// Decides how much of what the player did before counts for a new task. With Start, or for a kind
// that has no earlier counter, the kind's fixed value is used. Otherwise, if the counter stands at
// 12 and stood at 9 in the morning, Intraday gives 3 and any other rule gives 12.
int GetInitialProgress(const TaskCfg& task) {
    const TaskKind& kind = GetTaskKind(KindOf(task));
    const auto rule = TaskInitType(task.RefreshType);
    if (rule == TaskInitType::Start || !kind.Before) return kind.AtCreation;
    const TaskKind::Counter counter = kind.Before(Param(task, 0), Param(task, 1));
    // The clamp only fits the result into an int. It doesn't apply the target, so the caller must.
    return engine::ClampToInt(counter.Now - (rule == TaskInitType::Intraday ? counter.Morning : 0));
}

bool GetTaskIsUnlock(TaskType kind, bool isShowTips) {
    // A kind without a feature is unlocked from the start, and the unlock manager isn't asked.
    const std::optional<PlayerSystemUnlock> feature = GetTaskKind(kind).Feature;
    if (!feature) return true;
    SystemUnlockManager& unlocks = SystemUnlockManager::Ins();
    return isShowTips ? unlocks.CheckOrTell(*feature) : unlocks.CheckSystemUnlock(*feature);
}

bool IsTaskOpen(SubTaskType type, int taskId, bool isCompleted) {
    const TaskType kind = KindOf(GetRow<TaskCfg>(taskId));
    if (!GetTaskIsUnlock(kind)) return false;
    // The order matters: IsPossible is asked only for a daily task that isn't completed, so a
    // finished one stays open even when it could no longer be done.
    return type != SubTaskType::DailyTask || isCompleted || GetTaskKind(kind).IsPossible();
}

void Skip(int taskId, SubTaskType type) {
    const TaskType kind = KindOf(GetRow<TaskCfg>(taskId));
    if (!GetTaskIsUnlock(kind, true)) return;
    if (type != SubTaskType::MainTask) SkipOther(kind);
    if (type == SubTaskType::DailyTask || type == SubTaskType::WeeklyTask)
        HideWindow<PeriodicTaskPresenter>();
    else
        HideWindow<SevenDayTaskPresenter>();
}

// Checks no lock itself. Skip does that first, and a direct caller has to rely on what the kind's
// Go does.
void SkipOther(TaskType kind) { GetTaskKind(kind).Go(); }

void ItemCostSkip(int itemId) {
    if (itemId != GameConfig::ItemId::RichDice) ShowWindow<BackpackPresenter>();
}

}   // namespace game::TaskTool
