#pragma once

#include "engine/core/Clock.h"
#include "features/task/PointBar.h"
#include "features/task/TaskList.h"
#include "framework/ui/Window.h"

#include <optional>

namespace game {

class PeriodicTaskView;

// Today's tasks with their point boxes. It can show the weekly tasks too.
class PeriodicTaskPresenter final : public PresenterOf<PeriodicTaskView> {
public:
    void Open();
    void OnUpdate(float dt) override;

    void TaskBtnClick(int taskId);
    // Opens all boxes that are available. If this one isn't, shows what it holds.
    void GetActivityReward(int index);

    // Nothing in the game calls this yet: no button leads to the weekly tasks.
    void SwitchTag(SubTaskType type);

private:
    void TaskViewRefresh(bool isAnimated);
    void UpdateTimer();

    SubTaskType _curType = SubTaskType::DailyTask;
    engine::Ticker _timer{0.25f, engine::Ticker::Time::Unscaled};
};

class PeriodicTaskView final : public ViewOf<PeriodicTaskPresenter> {
public:
    void SetUIConfig() override { SetConfig("TaskPeriodicWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override { _points->OnUpdate(); }

    void RefreshPeriodicView(SubTaskType type, std::vector<TaskItem> tasks, bool isAnimated);
    void RefreshTimer(int64_t seconds);

    TaskList& Tasks() { return *_tasks; }
    PointBar& Points() { return *_points; }

private:
    engine::UiComponent* _panel = nullptr;
    std::optional<TaskList> _tasks;
    std::optional<PointBar> _points;
};

}   // namespace game
