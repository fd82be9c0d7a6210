#pragma once

#include "features/task/TaskDefine.h"
#include "ui_common/rewards/DropBag.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

struct NewTaskStruct;
struct TaskCfg;
struct TaskDailyWeeklyCfg;
struct TaskSevenDayCfg;

// Reads the task tables, and answers for a single task. TaskManager keeps the progress.
namespace TaskTool {

inline constexpr int SevenDays = 7;

TaskType KindOf(const TaskCfg& task);
int Param(const TaskCfg& task, size_t index);   // 0 if the row has no such number

// The tasks of the daily or the weekly list, and of a day of the first week (from 1), in table order.
std::vector<int> GetTaskIDsByType(SubTaskType type);
std::vector<int> GetSevenTask(int day);
// These log an error and return null if there is no such row.
const TaskDailyWeeklyCfg* GetPeriodicCfg(SubTaskType type, int taskID);
const TaskSevenDayCfg* GetSevenTaskCfg(int taskID);

std::vector<TaskBox> GetActivityRewards(SubTaskType type);
int GetPointsItem(SubTaskType type);

// What the kind of a task says about it, see TaskKinds.h.
int GetTaskMaxProgress(const TaskCfg& task);
int GetInitialProgress(const TaskCfg& task);   // may exceed the target
bool GetTaskIsUnlock(TaskType kind, bool isShowTips = false);
// A daily task also counts as locked while it can't be done. Once completed, it stays open.
bool IsTaskOpen(SubTaskType type, int taskId, bool isCompleted);

// The "Go" button closes the task window and opens the place where the task can be done, or shows a tip if that is
// locked.
void Skip(int taskId, SubTaskType type);
void SkipOther(TaskType kind);

// Showing, in TaskDisplay.cpp.
std::string TaskText(std::string_view key);   // from TaskLanguage.csv
TaskState GetTaskState(const NewTaskStruct& task);
std::string GetProgress(int taskID, int progress);   // cents are written as dollars
std::vector<std::string> GetTitleParams(const TaskCfg& task);
RewardMap GetTaskReward(SubTaskType type, int taskID);   // a bag is rolled; nothing is granted
TaskItem GetTaskItemByData(const NewTaskStruct& task, SubTaskType type, bool isShowTextProgress = false);

// Nothing in the game calls this yet: it leads to where an item can be spent.
void ItemCostSkip(int itemId);

}   // namespace TaskTool

}   // namespace game
