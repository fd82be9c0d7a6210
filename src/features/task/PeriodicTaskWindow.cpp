/*
 * Runs the window of the daily or weekly tasks, with their list, point boxes and countdown. The
 * presenter keeps the type on show in _curType, and every refresh, claim and timer reads it, so it
 * must be set before TaskViewRefresh. Claims go through TaskManager first, and the view is then
 * redrawn from the new data. The view builds its list and point bar in OnCreated and sends their
 * taps back to the presenter.
 */
#include "features/task/PeriodicTaskWindow.h"

#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/event/EventConfig.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/RewardAnimWindow.h"
#include "ui_common/tools/CommonTools.h"

namespace game {

using TaskTool::TaskText;

// Starts from the daily tasks each time, whatever type was left in _curType. The first drawing is
// not animated, but the one on a day change is. _openLife holds both subscriptions.
void PeriodicTaskPresenter::Open() {
    _curType = SubTaskType::DailyTask;
    TaskViewRefresh(false);
    engine::IntBus& events = ZaveDedi::EventMgr();
    _openLife.Keep(events.Add(EventConfig::DailyChange, [this] { TaskViewRefresh(true); }));
    _openLife.Keep(events.Add(EventConfig::OnTaskDataChanged, [this](const OnTaskDataRefresh& change) {
        // Only the point bar follows this event, and only for the type on show. The list is
        // redrawn by claims and by TaskViewRefresh.
        if (change.Type == _curType) View().Points().Show(_curType, true);
    }));
}

void PeriodicTaskPresenter::OnUpdate(float) {
    if (_timer.Tick()) UpdateTimer();
}

void PeriodicTaskPresenter::TaskBtnClick(int taskId) {
    if (!View().IsOpeningFinished() || !View().Tasks().AcceptTap()) return;
    TaskManager& tasks = TaskManager::Ins();
    // False means that there is nothing to fly or redraw, so the tap ends here.
    if (!tasks.TaskBtnClick(_curType, taskId)) return;
    // All rewards start from the place of the task's first reward. No EndPos is given: for the
    // points items, RegisterTasks.cpp registers the icon of the point bar as the target.
    for (const auto& [id, count] : TaskTool::GetTaskReward(_curType, taskId))
        ShowRewardFlight({.StartPos = View().Tasks().GetRewardPositions(taskId).at(0),
                          .Id = id,
                          .Num = count,
                          .IsScale = true,
                          .IsUpSpring = true});
    View().Tasks().ShowClaim(taskId, tasks.GetPeriodicTaskData(_curType));
}

void PeriodicTaskPresenter::GetActivityReward(int index) {
    if (!View().IsOpeningFinished()) return;
    TaskManager& tasks = TaskManager::Ins();
    PointBar& points = View().Points();
    const std::vector<TaskBoxState> states = tasks.GetBoxStates(_curType);
    // The tapped box only decides between preview and claim. If it is available, the loop below
    // goes through all boxes from the first, so one tap collects the others too.
    if (states.at(size_t(index)) != TaskBoxState::Available) return points.ShowBoxReward(index);
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    for (int i = 0; i < int(states.size()); ++i)
        tasks.GetPeriodicReward(_curType, points.GetBoxPos(i), i, View().PackageName(), PointBar::BoxName);
    points.Show(_curType, true);
}

void PeriodicTaskPresenter::SwitchTag(SubTaskType type) {
    // std::exchange stores the new type and returns the old one, so a tap on the type already
    // shown causes no redraw.
    if (std::exchange(_curType, type) != type) TaskViewRefresh(false);
}

void PeriodicTaskPresenter::TaskViewRefresh(bool isAnimated) {
    View().RefreshPeriodicView(_curType, TaskManager::Ins().GetPeriodicTaskData(_curType), isAnimated);
    UpdateTimer();
}

// The weekly tasks count down to the next Monday and the others to the next midnight.
// TaskViewRefresh calls this too, so the text is right at once and not only after the next tick.
void PeriodicTaskPresenter::UpdateTimer() {
    const int64_t now = TimeManager::GetCurSeconds();
    View().RefreshTimer((_curType == SubTaskType::WeeklyTask ? engine::NextMonday(now) : engine::NextMidnight(now)) -
                        now);
}

void PeriodicTaskView::OnCreated() {
    _panel = &Part<engine::UiComponent>("ActMain/comp_periodicTask");
    _tasks.emplace(_panel->Get<engine::List>("list_periodic"), "TASK_GO", "TASK_GET_REWARD", "#FFFFFF",
                   [this](int taskId) { Presenter().TaskBtnClick(taskId); });
    _points.emplace(*_panel, PackageName(), [this](int index) { Presenter().GetActivityReward(index); });
    for (const char* button : {"btn_mask", "ActMain/comp_periodicTask/btn_close"}) CloseOnLateClick(button);
}

void PeriodicTaskView::RefreshPeriodicView(SubTaskType type, std::vector<TaskItem> tasks, bool isAnimated) {
    const bool isDaily = type == SubTaskType::DailyTask;
    _panel->Get("text_title").SetTitle(TaskText(isDaily ? "Task_Complex_2001" : "Task_Complex_2002"));
    _panel->Get("text_period").SetTitle(TaskText(isDaily ? "Task_Complex_2003" : "Task_Complex_2004"));
    // Must stay above the Show call, which moves the list away.
    _panel->GetController("empty").SetIndex(tasks.empty());
    _tasks->Show(std::move(tasks), isAnimated);
    _points->Show(type, isAnimated);
}

void PeriodicTaskView::RefreshTimer(int64_t seconds) {
    // Both operators bind from left to right, so hours come from the rest of the day: 200000
    // seconds are 2 days with 27200 left, which is 7 hours. Below two days the text is a running
    // clock instead.
    const int64_t days = seconds / engine::SecondsPerDay, hours = seconds % engine::SecondsPerDay / 3600;
    const std::string time = days >= 2 ? engine::Format(TaskText("Task_Complex_2007"), days, hours)
                                       : CommonTools::Time2String(int(seconds), 3);
    _panel->Get("text_timer").SetTitle(TaskText("Task_Complex_2006") + time);
}

}   // namespace game
