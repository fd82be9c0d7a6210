#pragma once

#include "features/task/TaskDefine.h"
#include "ui_common/rewards/RewardShow.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

struct NewTaskStruct;
struct TaskCfg;
struct TaskDailyWeeklyCfg;
struct TaskSevenDayCfg;

// Reads the task tables, and knows what each kind of task counts, its title and where its button leads. TaskManager
// keeps the progress.
namespace TaskTool {

inline constexpr int SevenDays = 7;
inline constexpr int SuperOrHighBox = 201;   // a kind of hero box that only tasks know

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

// Counting, in TaskCounters.cpp.
int GetTaskMaxProgress(const TaskCfg& task);
int GetInitialProgress(const TaskCfg& task);   // may exceed the target
// The days since the first week began on which the player paid enough. `recharge` is a payment not yet recorded.
int GetCumulativeRechargeDays(int needAmount, int recharge);
bool CountsBox(int wantedKind, int boxKind);

// Showing, in TaskDisplay.cpp.
std::string TaskText(std::string_view key);   // from TaskLanguage.csv
TaskState GetTaskState(const NewTaskStruct& task);
std::string GetProgress(int taskID, int progress);   // cents are written as dollars
std::vector<std::string> GetTitleParams(const TaskCfg& task);
std::vector<RewardShow> GetTaskReward(SubTaskType type, int taskID);   // a bag is rolled; nothing is granted
TaskItem GetTaskItemByData(const NewTaskStruct& task, SubTaskType type, bool isShowTextProgress = false);

// The "Go" button, in TaskSkip.cpp.
bool GetTaskIsUnlock(TaskType kind, bool isShowTips = false);
// A daily task also counts as locked while it can't be done: there is nothing to research, or no hero has the chips to
// rise. Once completed, it stays open.
bool IsTaskOpen(SubTaskType type, int taskId, bool isCompleted);
// Closes the task window and opens the place where the task can be done, or shows a tip if that is locked.
void Skip(int taskId, SubTaskType type);
void SkipOther(TaskType kind);
void ItemCostSkip(int itemId);

}   // namespace TaskTool

}   // namespace game
