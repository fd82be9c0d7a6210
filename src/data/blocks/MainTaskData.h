#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <vector>

namespace game {

struct NewTaskStruct {
    int TaskID = 0;   // its row
    int IsNew = 0;
    int IsCompleted = 0;   // 1: its goal is reached
    int IsReceive = 0;     // 1: its reward was taken
    int Progress = 0;
};
RECORD(NewTaskStruct, TaskID, IsNew, IsCompleted, IsReceive, Progress)

// The player's progress in every task. TaskManager has the rules.
class MainTaskData : public DataBlock {
public:
    using Tasks = engine::OrderedMap<int, NewTaskStruct>;   // by task

    MainTaskData();
    Property<int> Chapter{this, "Chapter"};
    Property<int> MainTaskID{this, "MainTaskID"};   // the current one
    Property<Tasks> MainTasks{this, "MainTasks"};
    Property<Tasks> DailyTasks{this, "DailyTasks"};
    Property<Tasks> WeeklyTasks{this, "WeeklyTasks"};
    Property<Tasks> SevenDayTasks{this, "SevenDayTasks"};
    Property<Tasks> SevenDayWelfareTasks{this, "SevenDayWelfareTasks"};
    Property<Tasks> RichTempleTasks{this, "RichTempleTasks"};
    Property<Tasks> CarnivalTasks{this, "CarnivalTasks"};
    // Those that the tables have dropped, by SubTaskType. If a later table has one again, it goes on as it was.
    Property<engine::OrderedMap<int, Tasks>> DroppedTasks{this, "DroppedTasks"};

    // Which activity boxes were taken, in their order.
    Property<std::vector<bool>> DailyReward{this, "DailyReward"};
    Property<std::vector<bool>> WeeklyReward{this, "WeeklyReward"};
    Property<std::vector<bool>> SevenDayReward{this, "SevenDayReward"};

    void MainTaskRefresh(int mainTaskID, Tasks tasks);

    // These replace a task. One that is not there is logged and changes nothing.
    void RefreshMainTask(int taskID, const NewTaskStruct& task) { Replace(MainTasks, taskID, task); }
    void RefreshDailyTask(int taskID, const NewTaskStruct& task) { Replace(DailyTasks, taskID, task); }
    void RefreshWeeklyTask(int taskID, const NewTaskStruct& task) { Replace(WeeklyTasks, taskID, task); }
    void RefreshSevenDayTask(int taskID, const NewTaskStruct& task) { Replace(SevenDayTasks, taskID, task); }
    void RefreshSevenDayWelfareTask(int taskID, const NewTaskStruct& task) {
        Replace(SevenDayWelfareTasks, taskID, task);
    }
    void RefreshRichTempleTasks(int taskID, const NewTaskStruct& task) { Replace(RichTempleTasks, taskID, task); }
    void RefreshCarnivalTasks(int taskID, const NewTaskStruct& task) { Replace(CarnivalTasks, taskID, task); }

    // Nothing in the game calls these yet.

    // They set the state of a box.
    void RefreshDailyReward(int index, bool state);
    void RefreshWeeklyReward(int index, bool state);
    void RefreshSevenDayReward(int index, bool state);
    void SaveData() { OnPropertyChanged(); }

private:
    static void Replace(Property<Tasks>& tasks, int taskID, const NewTaskStruct& task);
};

}   // namespace game
