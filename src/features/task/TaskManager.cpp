#include "features/task/TaskManager.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "features/task/TaskTool.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "tables/TaskCfg.h"
#include "tables/TaskComplexCfg.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {

namespace {

using enum SubTaskType;
using Block = MainTaskData;

struct Place {
    SubTaskType Type;
    Property<Block::Tasks> Block::*Tasks;
    void (Block::*Refresh)(int, const NewTaskStruct&);
};
constexpr Place places[] = {{MainTask, &Block::MainTasks, &Block::RefreshMainTask},
                            {DailyTask, &Block::DailyTasks, &Block::RefreshDailyTask},
                            {WeeklyTask, &Block::WeeklyTasks, &Block::RefreshWeeklyTask},
                            {SevenDayTask, &Block::SevenDayTasks, &Block::RefreshSevenDayTask},
                            {RichTempleTask, &Block::RichTempleTasks, &Block::RefreshRichTempleTasks},
                            {Carnival, &Block::CarnivalTasks, &Block::RefreshCarnivalTasks},
                            {SevenDayWelfare, &Block::SevenDayWelfareTasks, &Block::RefreshSevenDayWelfareTask}};

const Place& PlaceOf(SubTaskType type) { return *std::ranges::find(places, type, &Place::Type); }

std::vector<int> AllSevenDayTasks() {
    std::vector<int> ids;
    for (int day = 1; day <= TaskTool::SevenDays; ++day)
        std::ranges::copy(TaskTool::GetSevenTask(day), std::back_inserter(ids));
    return ids;
}

void PadTo(Property<std::vector<bool>>& flags, size_t count) {
    if (flags->size() < count) flags.Edit().resize(count);
}

}   // namespace

TaskManager::TaskManager() = default;
TaskManager::~TaskManager() = default;

void TaskManager::Init() {
    CheckTaskCompatibility();
    InitEvents();
    _life.Keep(PlayerManager::Ins().SevenDayStarted.Add([this] { InitSevenDayTimer(); }));
    if (!SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Task7Day)) return;
    InitSevenDayTimer();
    // If the feature is unlocked during the start, its event comes before this manager listens.
    if (TasksOf(SevenDayTask).empty()) CreateSevenDayTask();
}

MainTaskData& TaskManager::MainTaskData() {
    if (_mainTaskData) return *_mainTaskData;
    _mainTaskData = &GetData<Block>();
    FollowTables(DailyTask, TaskTool::GetTaskIDsByType(DailyTask));
    PadTo(_mainTaskData->DailyReward, _mainTaskData->DailyTasks->size());
    return *_mainTaskData;
}

NewTaskStruct TaskManager::CreateTask(int taskId, SubTaskType type) {
    const TaskCfg& row = GetRow<TaskCfg>(taskId);
    const int done = TaskTool::GetInitialProgress(row), target = TaskTool::GetTaskMaxProgress(row);
    if (done >= target) OnPeriodTaskFinish(type);
    return {.TaskID = taskId, .IsNew = 1, .IsCompleted = done >= target, .Progress = std::min(done, target)};
}

void TaskManager::SetPeriodicTask(SubTaskType type) {
    if (type == DailyTask || type == WeeklyTask) {
        Collection(type) = Block::Tasks();
        MainTaskData().DroppedTasks.Edit().Remove(int(type));
        AddMissingTasks(type, TaskTool::GetTaskIDsByType(type));
    }
    ZaveDedi::EventMgr().Send(EventConfig::OnTaskRedPointEvent);
}

void TaskManager::ResetPeriodicTask(bool daily, bool weekly) {
    const auto reset = [this](SubTaskType type, std::string_view reason) {
        SetPeriodicTask(type);
        BoxFlags(type) = std::vector<bool>(BoxFlags(type)->size());
        if (const int points = GetPoints(type))
            SimDataManager::Ins().ChangeResItemNum(TaskTool::GetPointsItem(type), -points, reason);
    };
    if (daily) reset(DailyTask, TAEvents::NewResChangeReason::TaskDailyActivityReset);
    if (weekly) reset(WeeklyTask, TAEvents::NewResChangeReason::TaskWeeklyActivityReset);
}

void TaskManager::CreateSevenDayTask() {
    AddMissingTasks(SevenDayTask, AllSevenDayTasks());
    PadTo(BoxFlags(SevenDayTask), TaskTool::GetActivityRewards(SevenDayTask).size());
}

void TaskManager::ClearSevenTask() {
    for (const SubTaskType type : {SevenDayTask, SevenDayWelfare}) {
        Collection(type) = Block::Tasks();
        MainTaskData().DroppedTasks.Edit().Remove(int(type));
    }
}

void TaskManager::ClearCarnivalTask() { Collection(Carnival) = Block::Tasks(); }

std::optional<TaskItem> TaskManager::GetCurMainTask() {
    const NewTaskStruct* task = TasksOf(MainTask).Find(MainTaskData().MainTaskID);
    if (!task || task->IsReceive == 1) return std::nullopt;
    return TaskTool::GetTaskItemByData(*task, MainTask);
}

const TaskComplexCfg* TaskManager::GetTaskComplexCfg(int type) {
    for (const TaskComplexCfg& row : AllRows<TaskComplexCfg>())
        if (row.TaskType == type) return &row;
    return nullptr;
}

Property<Block::Tasks>& TaskManager::Collection(SubTaskType type) { return MainTaskData().*PlaceOf(type).Tasks; }

Property<std::vector<bool>>& TaskManager::BoxFlags(SubTaskType type) {
    Block& data = MainTaskData();
    return type == DailyTask ? data.DailyReward : type == SevenDayTask ? data.SevenDayReward : data.WeeklyReward;
}

void TaskManager::Store(SubTaskType type, const NewTaskStruct& task) {
    (MainTaskData().*PlaceOf(type).Refresh)(task.TaskID, task);
}

// All are created before any is stored: a new "all tasks" task has counted the login task already. Returns whether one
// of them was dropped before.
bool TaskManager::AddMissingTasks(SubTaskType type, const std::vector<int>& ids) {
    std::vector<NewTaskStruct> added;
    for (const int id : ids)
        if (!TasksOf(type).Has(id)) added.push_back(CreateTask(id, type));
    const Block::Tasks dropped = MainTaskData().DroppedTasks->Get(int(type));
    bool isOneBack = false;
    for (NewTaskStruct& task : added) {
        if (const NewTaskStruct* earlier = dropped.Find(task.TaskID)) {
            task.IsReceive = earlier->IsReceive;
            task.IsCompleted |= earlier->IsCompleted;
            task.Progress = std::max(task.Progress, earlier->Progress);
            MainTaskData().DroppedTasks.Edit()[int(type)].Remove(task.TaskID);
            isOneBack = true;
        }
        Collection(type).Edit().Add(task.TaskID, task);
    }
    return isOneBack;
}

// Brings a block that was stored with other tables up to date.
void TaskManager::CheckTaskCompatibility() {
    Block& data = MainTaskData();
    const bool hasMainTask = data.MainTaskID != 0 || !data.MainTasks->empty();
    if (hasMainTask && !FindRow<TaskCfg>(data.MainTaskID)) data.MainTaskRefresh(0, {});

    FollowTables(WeeklyTask, TaskTool::GetTaskIDsByType(WeeklyTask));
    for (const SubTaskType type : {SevenDayTask, SevenDayWelfare})
        if (!TasksOf(type).empty()) FollowTables(type, AllSevenDayTasks());
    const size_t boxes = TaskTool::GetActivityRewards(SevenDayTask).size();
    if (!data.SevenDayReward->empty() && data.SevenDayReward->size() != boxes) data.SevenDayReward.Edit().resize(boxes);
}

// The list gets the tasks that the tables have today. Those that they lack are kept aside, because the next start may
// have other tables.
void TaskManager::FollowTables(SubTaskType type, std::vector<int> ids) {
    Block& data = MainTaskData();
    bool hasChanged = false;
    for (const int id : TasksOf(type).Keys()) {
        const NewTaskStruct task = TasksOf(type).Get(id);
        if (std::ranges::count(ids, id) > 0 && task.TaskID == id) continue;   // a damaged one is made anew
        data.DroppedTasks.Edit()[int(type)].Set(id, task);
        Collection(type).Edit().Remove(id);
        hasChanged = true;
    }
    if (type == WeeklyTask)   // a new one begins on Monday
        std::erase_if(ids, [&](int id) { return !data.DroppedTasks->Get(int(type)).Has(id); });
    hasChanged |= AddMissingTasks(type, ids);

    bool isAllDone = false;
    for (NewTaskStruct task : TasksOf(type).Values()) {
        const TaskCfg& row = GetRow<TaskCfg>(task.TaskID);
        const int target = TaskTool::GetTaskMaxProgress(row);
        if (TaskTool::KindOf(row) == TaskType::AllPeriodTask) {
            isAllDone = task.IsCompleted == 1;
        } else if (task.IsCompleted == 0 && task.Progress >= target) {   // the target was lowered
            task.IsCompleted = 1;
            task.Progress = target;
            Store(type, task);
            hasChanged = true;
        }
    }
    if (hasChanged && !isAllDone) CheckAllPeriodTask(type);
}

}   // namespace game
