// The lists that the task windows show, and the rewards of tasks and point boxes. A reward and the mark that it was
// taken change in the same frame, so they are saved together.

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/items/SimDataManager.h"
#include "engine/core/collection/StableSort.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/sound/SoundManager.h"
#include "framework/table/Rows.h"
#include "tables/TaskCfg.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"

#include <algorithm>

namespace game {

namespace {

using enum SubTaskType;
using engine::Vector2;
using TAEvents::NewResChangeReason::TaskRewardReceive;

// The order of these values is the sort key of both lists: a group listed earlier is shown higher.
// Moving one changes what the player sees first.
enum ListGroup { AllTasks, Due, ToDo, Locked, Taken };

// The lock is tested before the state, so a locked task sinks to Locked whatever its progress. Any
// state other than Completed or Skip ends up in Taken, at the bottom.
int GroupOf(const TaskItem& task) {
    if (!task.IsUnlock) return Locked;
    return task.State == TaskState::Completed ? Due : task.State == TaskState::Skip ? ToDo : Taken;
}

}   // namespace

std::vector<TaskItem> TaskManager::GetPeriodicTaskData(SubTaskType type) {
    std::vector<TaskItem> tasks;
    // A stored task may have lost its table row. It has to be dropped here, because the sort below
    // reads the row of each remaining task.
    for (const auto& [id, task] : TasksOf(type))
        if (FindRow<TaskCfg>(id)) tasks.push_back(TaskTool::GetTaskItemByData(task, type));
    // The "all tasks" task leads the list even when it is locked or already taken. The sort is
    // stable, so tasks of the same group keep the order of the collection.
    engine::StableSortBy(tasks, [](const TaskItem& task) {
        const bool isAllTasks = TaskTool::KindOf(GetRow<TaskCfg>(task.TaskId)) == TaskType::AllPeriodTask;
        return isAllTasks ? int(AllTasks) : GroupOf(task);
    });
    return tasks;
}

std::vector<TaskItem> TaskManager::GetSevenDayTaskData(int day, SubTaskType type) {
    std::vector<TaskItem> tasks;
    // A day above 7 shows the list of day 7. The ids come in table order, and a task that the
    // table lists but the collection lacks is left out.
    for (const int id : TaskTool::GetSevenTask(std::min(day, TaskTool::SevenDays)))
        if (const NewTaskStruct* task = TasksOf(type).Find(id))
            tasks.push_back(TaskTool::GetTaskItemByData(*task, type));
    engine::StableSortBy(tasks, GroupOf);
    return tasks;
}

// The state is read once, before anything is granted, so the result is still true after
// ReceiveTask has marked the task as taken. A completed SevenDayWelfare task also returns true,
// but nothing is granted here.
bool TaskManager::TaskBtnClick(SubTaskType type, int taskId, const std::vector<Vector2>& starts) {
    const NewTaskStruct* task = TasksOf(type).Find(taskId);
    if (!task) return false;
    const TaskState state = TaskTool::GetTaskState(*task);
    if (state == TaskState::Skip) TaskTool::Skip(taskId, type);
    if (state == TaskState::Completed && type != SevenDayWelfare) ReceiveTask(type, taskId, starts);
    return state == TaskState::Completed;
}

// The caller must have found the task completed and not yet taken, since nothing is checked again
// here. Types outside the three below get only the sound, the analytics and the event.
void TaskManager::ReceiveTask(SubTaskType type, int taskId, const std::vector<Vector2>& starts) {
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    if (type == DailyTask || type == WeeklyTask || type == SevenDayTask) {
        // GetTaskReward may roll a bag, so it is called once and the same map is passed on. A
        // second call could give other items.
        const RewardMap rewards = TaskTool::GetTaskReward(type, taskId);
        if (type == SevenDayTask)
            SimTools::ShowReward(
                {.Type = ShowRewardType::FlyAnim, .RewardDic = rewards, .PosList = starts, .IsUpSpring = true},
                TaskRewardReceive);
        else
            RewardTools::ReceiveCommonItemDict(rewards, TaskRewardReceive);
        // The stored task is changed through a copy and Store. The event follows the Store, so
        // that a handler which looks at the task already sees it as taken.
        NewTaskStruct task = TasksOf(type).Get(taskId);
        task.IsReceive = 1;
        Store(type, task);
        ZaveDedi::EventMgr().Send(EventConfig::OnTaskRedPointEvent);
    }
    Analytics::Track(TAEvents::CompleteTask, TAParams::CompleteTask{taskId});
    ZaveDedi::EventMgr().Send(EventConfig::OnTaskDataChanged, {type});
}

// Points are held as an ordinary item, one per type, and so are counted like any other resource.
// Opening a box compares them with its threshold and spends none.
int TaskManager::GetPoints(SubTaskType type) {
    return SimDataManager::Ins().GetResItemNum(TaskTool::GetPointsItem(type));
}

// Flags and boxes are matched by position in the table. The stored flags may be fewer than the
// boxes, and a box without a flag counts as unopened. With boxes at 20, 40 and 60 points, flags
// {true} and 45 points, the states are Opened, Available, Deficiency.
std::vector<TaskBoxState> TaskManager::GetBoxStates(SubTaskType type) {
    const std::vector<bool>& opened = BoxFlags(type);
    std::vector<TaskBoxState> states;
    for (const TaskBox& box : TaskTool::GetActivityRewards(type)) {
        if (states.size() < opened.size() && opened[states.size()])
            states.push_back(TaskBoxState::Opened);
        else
            states.push_back(GetPoints(type) >= box.Activity ? TaskBoxState::Available : TaskBoxState::Deficiency);
    }
    return states;
}

bool TaskManager::GetPeriodicReward(SubTaskType type, Vector2 pos, int index, std::string_view pkgName,
                                    std::string_view key) {
    if (!OpenBox(type, pos, index, pkgName, key)) return false;
    // Reached only if the box really opened. The index counts from 0 in the code and from 1 in the
    // analytics, so the first box is reported as 1.
    Analytics::Track(TAEvents::CompleteActivityReward,
                     TAParams::CompleteActivityReward{index + 1, type == DailyTask ? "day" : "week"});
    return true;
}

std::optional<RewardMap> TaskManager::GetSevenDayReward(Vector2 pos, int index, std::string_view pkgName,
                                                        std::string_view key) {
    return OpenBox(SevenDayTask, pos, index, pkgName, key);
}

std::vector<int> TaskManager::GetSevenTaskUncompleted() {
    std::vector<int> ids = TasksOf(SevenDayTask).Keys();
    // A completed task whose reward is still waiting stays in the result; only taken ones are
    // removed.
    std::erase_if(ids, [this](int id) { return TasksOf(SevenDayTask).Get(id).IsReceive == 1; });
    return ids;
}

// Shared by the periodic and the first-week boxes. The box is marked as opened before its reward
// is rolled and shown, so another call for the same box finds it Opened and gets nullopt.
std::optional<RewardMap> TaskManager::OpenBox(SubTaskType type, Vector2 pos, int index, std::string_view pkgName,
                                              std::string_view key) {
    const std::vector<TaskBoxState> states = GetBoxStates(type);
    // A negative index turns into a huge unsigned number, so the single comparison with the size
    // rejects it along with an index past the end.
    const auto box = size_t(index);
    if (box >= states.size() || states[box] != TaskBoxState::Available) return std::nullopt;
    std::vector<bool>& opened = BoxFlags(type).Edit();
    // The flags grow to one per box and never shrink. With flags {true}, five boxes and index 3,
    // the result is {true, false, false, true, false}.
    opened.resize(std::max(opened.size(), states.size()));
    opened[box] = true;

    RewardMap rewards;
    DropBag::Of(TaskTool::GetActivityRewards(type)[box].Drop).Roll(rewards);
    // The animation gets one start for each entry of the reward, all at the same point: three
    // kinds of item give three copies of `pos`.
    SimTools::ShowReward({.Type = SimTools::GetShowRewardType(pkgName, key),
                          .RewardDic = rewards,
                          .PosList = std::vector(rewards.size(), pos),
                          .IsUpSpring = true},
                         TaskRewardReceive, true);
    ZaveDedi::EventMgr().Send(EventConfig::OnTaskRedPointEvent);
    return rewards;
}

}   // namespace game
