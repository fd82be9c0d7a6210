/*
 * Swaps whole task lists or single tasks, and marks activity boxes as taken. Replace and SetBox
 * check that the entry exists before they call Edit(), so a bad id or index is logged and the data
 * stays as it was.
 */
#include "data/blocks/MainTaskData.h"

#include "data/record/DBNameConfig.h"
#include "engine/core/Log.h"

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

// Never grows the list: with 3 boxes, index 2 is set and index 3 is logged. An empty list rejects
// every index.
void SetBox(Property<std::vector<bool>>& boxes, int index, bool state, std::string_view operation) {
    if (index < 0 || size_t(index) >= boxes->size()) return Log(LogLevel::Error, operation, " index out of bounds ! ");
    boxes.Edit()[size_t(index)] = state;
}

}   // namespace

MainTaskData::MainTaskData() : DataBlock(DBNameConfig::MainTaskDBName) {}

void MainTaskData::MainTaskRefresh(int mainTaskID, Tasks tasks) {
    MainTaskID = mainTaskID;
    MainTasks = std::move(tasks);
}

// The key is taskID; the TaskID inside the task is not compared with it.
void MainTaskData::Replace(Property<Tasks>& tasks, int taskID, const NewTaskStruct& task) {
    if (!tasks->Has(taskID)) return Log(LogLevel::Error, "不包含ID为", taskID, "的任务");
    tasks.Edit().Set(taskID, task);
}

void MainTaskData::RefreshDailyReward(int index, bool state) {
    SetBox(DailyReward, index, state, "RefreshDailyReward");
}

void MainTaskData::RefreshWeeklyReward(int index, bool state) {
    SetBox(WeeklyReward, index, state, "RefreshWeeklyReward");
}

void MainTaskData::RefreshSevenDayReward(int index, bool state) {
    SetBox(SevenDayReward, index, state, "RefreshSevenDayReward");
}

}   // namespace game
