// The titles, numbers and rewards that the windows show of a task.

#include "data/DataManager.h"
#include "data/blocks/MainTaskData.h"
#include "engine/text/Format.h"
#include "features/shop/MonthCardTool.h"
#include "features/task/TaskKinds.h"
#include "features/task/TaskTool.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/Rows.h"
#include "tables/TaskCfg.h"
#include "tables/TaskDailyWeeklyCfg.h"
#include "tables/TaskSevenDayCfg.h"
#include "ui_common/rewards/RewardTools.h"

namespace game::TaskTool {

namespace {

// Text without parameters skips Format and is returned exactly as it stands in the language table.
std::string TitleOf(const TaskCfg& task) {
    const std::string text = TaskText(task.TipsLanguage);
    const std::vector<std::string> params = GetTitleParams(task);
    const std::vector<engine::FormatArg> arguments(params.begin(), params.end());
    return params.empty() ? text : engine::Format(text, std::span(arguments));
}

// Both numbers go through the kind's own text, so 250 of 1000 cents reads 2.5/10. Whether they
// turn red is decided on the raw numbers, not on these texts.
std::string WithProgress(const TaskItem& item) {
    const auto [done, target] = item.Progress;
    std::string numbers = GetProgress(item.TaskId, done) + "/" + GetProgress(item.TaskId, target);
    if (done < target) numbers = "[color=#FE1612]" + numbers + "[/color]";
    return "[color=#264C7B]" + item.Title + "(" + numbers + ")";
}

// The permanent diamond card improves the reward for finishing all tasks.
RewardMap PeriodicReward(const TaskDailyWeeklyCfg& row) {
    // The card counts only if its deadline equals ForeverDeadline, and then only for
    // AllPeriodTask; the other rows keep the item and amount of their own table row.
    const bool hasPermanentCard = MonthCardTool::GetDeadline(MonthCardType::Diamond) == MonthCardTool::ForeverDeadline;
    if (hasPermanentCard && KindOf(GetRow<TaskCfg>(row.TaskID)) == TaskType::AllPeriodTask)
        return {{DataManager::GlobalInt("AllDailyTaskReward"), 1}};
    return {{row.TaskItem[0], row.TaskItem[1]}};
}

}   // namespace

std::string TaskText(std::string_view key) { return LanguageManager::Ins().GetTaskString(key); }

// IsReceive is tested first, because a task whose reward was taken must not show as Completed
// again.
TaskState GetTaskState(const NewTaskStruct& task) {
    if (task.IsReceive == 1) return TaskState::Receive;
    return task.IsCompleted == 1 ? TaskState::Completed : TaskState::Skip;
}

std::string GetProgress(int taskID, int progress) {
    return GetTaskKind(KindOf(GetRow<TaskCfg>(taskID))).ProgressText(progress);
}

std::vector<std::string> GetTitleParams(const TaskCfg& task) {
    return GetTaskKind(KindOf(task)).Title(Param(task, 0), Param(task, 1));
}

// A missing row or any other task type gives an empty map, which shows as no reward.
RewardMap GetTaskReward(SubTaskType type, int taskID) {
    if (type == SubTaskType::DailyTask || type == SubTaskType::WeeklyTask) {
        if (const TaskDailyWeeklyCfg* row = GetPeriodicCfg(type, taskID)) return PeriodicReward(*row);
    } else if (type == SubTaskType::SevenDayTask) {
        // The bag is rolled on each call; nothing is kept from an earlier roll.
        if (const TaskSevenDayCfg* row = GetSevenTaskCfg(taskID)) return DropBag::Of(row->TaskDrop).Roll();
    }
    return {};
}

TaskItem GetTaskItemByData(const NewTaskStruct& task, SubTaskType type, bool isShowTextProgress) {
    const TaskCfg& row = GetRow<TaskCfg>(task.TaskID);
    // A completed task uses its own progress as the target, because a target such as that of
    // AllPeriodTask can still change: 5/5 stays 5/5 even if a sixth task opens later.
    TaskItem item{.TaskId = task.TaskID,
                  .IsUnlock = IsTaskOpen(type, task.TaskID, task.IsCompleted == 1),
                  .Title = TitleOf(row),
                  .Progress = {task.Progress, task.IsCompleted == 1 ? task.Progress : GetTaskMaxProgress(row)},
                  .State = GetTaskState(task)};
    for (const RewardShow& reward : RewardTools::CommonItemDict2RewardShowList(GetTaskReward(type, task.TaskID)))
        item.RewardList.push_back({reward.Id, reward.Number, reward.Quality, reward.Icon});
    // This must come last, as WithProgress builds on the plain title and the progress set above.
    if (isShowTextProgress) item.Title = WithProgress(item);
    return item;
}

}   // namespace game::TaskTool
