#pragma once

#include "data/blocks/MainTaskData.h"
#include "engine/core/task/Life.h"
#include "engine/math/Vector.h"
#include "features/task/TaskKinds.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/rewards/DropBag.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace game {

struct TaskComplexCfg;

// The player's tasks: the daily and weekly lists and those of his first week, each with a row of boxes that open with
// the points from its tasks. It counts the events of EventConfig::Task, and sends OnTaskRedPointEvent whenever
// something may have become due. The other collections of SubTaskType are stored and counted, but nothing fills them.
class TaskManager final : public BaseManager<TaskManager> {
public:
    TaskManager();
    ~TaskManager() override;

    void Init() override;
    void OnFrame() override;
    void OnFocus(bool hasFocus) override;

    // The first call adds the daily tasks that the stored block lacks.
    game::MainTaskData& MainTaskData();
    const game::MainTaskData::Tasks& TasksOf(SubTaskType type) { return Collection(type); }

    NewTaskStruct CreateTask(int taskId, SubTaskType type);   // doesn't store it
    void SetPeriodicTask(SubTaskType type);                   // replaces the daily or the weekly tasks
    void ResetPeriodicTask(bool daily, bool weekly);          // also closes their boxes and takes their points
    void CreateSevenDayTask();                                // those that are missing

    int GetChapter() { return MainTaskData().Chapter; }

    // Progress, in TaskProgress.cpp. It only ever rises, and stops at the target.
    void InitEvents();
    void RefreshTaskProgress(SubTaskType type, int taskID, int64_t progress);

    // Lists and rewards, in TaskRewards.cpp. Tasks come in the order in which they are shown; days count from 1.
    std::vector<TaskItem> GetPeriodicTaskData(SubTaskType type);
    std::vector<TaskItem> GetSevenDayTaskData(int day, SubTaskType type = SubTaskType::SevenDayTask);
    // Grants the reward of a completed task and returns true. For any other task it opens the place where the task can
    // be done. The rewards of a first-week task fly from `starts`, one point of the UI's root for each.
    bool TaskBtnClick(SubTaskType type, int taskId, const std::vector<engine::Vector2>& starts = {});

    static int GetPoints(SubTaskType type);
    std::vector<TaskBoxState> GetBoxStates(SubTaskType type);
    // These open a box, or return false or nullopt if it is not available. Its rewards fly from `pos`, unless
    // RewardPopTable.csv lists the package and the part that was tapped.
    bool GetPeriodicReward(SubTaskType type, engine::Vector2 pos, int index, std::string_view pkgName,
                           std::string_view key);
    std::optional<RewardMap> GetSevenDayReward(engine::Vector2 pos, int index, std::string_view pkgName,
                                               std::string_view key);

    // The first week and the red dots, in TaskWeek.cpp. The week counts from the player's registration.
    void InitSevenDayTimer();
    static int64_t GetSevenDaySeconds();   // until its end; negative afterwards
    static int GetUnlockedDays();          // 1 to 7
    bool HasCompletedTask(int day);
    bool GetSevenDayDaysRedDot();
    bool GetSevenDaRedDot();
    bool GetDailyRedDot();
    bool GetPeriodicTaskBtnState();

    // Nothing in the game calls these yet.
    void ClearSevenTask();
    void ClearCarnivalTask();
    std::optional<TaskItem> GetCurMainTask();
    static const TaskComplexCfg* GetTaskComplexCfg(int type);
    std::vector<int> GetSevenTaskUncompleted();   // those whose reward was not taken
    void RemoveEvents() { _events.Renew(); }      // nothing is counted until the next InitEvents

private:
    Property<game::MainTaskData::Tasks>& Collection(SubTaskType type);
    Property<std::vector<bool>>& BoxFlags(SubTaskType type);
    void Store(SubTaskType type, const NewTaskStruct& task);
    bool AddMissingTasks(SubTaskType type, const std::vector<int>& ids);

    void CheckTaskCompatibility();
    void FollowTables(SubTaskType type, std::vector<int> ids);

    void UpdateTaskProgress(TaskType kind, const TaskKind::Rule& rule);
    void OnPeriodTaskFinish(SubTaskType period);
    void OnFuncUnlock(std::string_view feature);
    void CheckAllPeriodTask(SubTaskType type);

    void ReceiveTask(SubTaskType type, int taskId, const std::vector<engine::Vector2>& starts);
    std::optional<RewardMap> OpenBox(SubTaskType type, engine::Vector2 pos, int index, std::string_view pkgName,
                                     std::string_view key);

    void CheckSevenDay();

    game::MainTaskData* _mainTaskData = nullptr;
    int64_t _secondsLeft = -1;   // of the first week. While it is negative, the week's tasks count nothing
    int _unlockedDays = 0;       // at the last refresh of the city's button
    bool _mustRecount = true;    // a task may have become impossible
    engine::Life _life, _events;
};

}   // namespace game
