#include "features/task/TaskList.h"

#include "engine/core/Callback.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/task/TaskTool.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/TaskCfg.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/tools/UiPlaces.h"

namespace game {

using engine::UiComponent;

namespace {

constexpr int lockedPage = 3;   // of a row's button, after those of the three states
constexpr int staggeredRows = 5;
constexpr float staggerSeconds = 0.05f;
constexpr double swapMs = 300;

void StandStill(UiComponent& row) {
    for (const char* name : {"leave", "close_up", "appear"}) row.GetTransition(name).Stop();
    row.SetShift(0, 0);
    row.SetScale(1);
    row.SetAlpha(1);
    row.SetTouchable(true);
}

std::string ProgressText(const TaskItem& task, std::string_view countColor) {
    const auto [done, target] = task.Progress;
    std::string count = TaskTool::GetProgress(task.TaskId, done);
    if (done < target) count = engine::Format("[color={0}]{1}[/color]", countColor, count);
    return count + "/" + TaskTool::GetProgress(task.TaskId, target);
}

}   // namespace

TaskList::TaskList(engine::List& list, std::string_view goKey, std::string_view claimKey, std::string_view countColor,
                   engine::Callback<void(int)> onTap)
    : _list(list), _goKey(goKey), _claimKey(claimKey), _countColor(countColor), _onTap(std::move(onTap)) {
    _list.ReturnAll();
}

void TaskList::Show(std::vector<TaskItem> tasks, bool isAnimated) {
    _animation.Renew();
    if (isAnimated && _list.Count() > 0)
        Spawn(_animation, ShowListAnim(std::move(tasks)));
    else
        Build(tasks);
}

void TaskList::ShowClaim(int taskId, std::vector<TaskItem> tasks) {
    Spawn(_animation, TaskAnimation(taskId, std::move(tasks)));
}

bool TaskList::AcceptTap() {
    if (engine::Clock::UnscaledTime() < _nextTapTime) return false;
    _nextTapTime = engine::Clock::UnscaledTime() + GameConfig::TaskConfig::ClickInterval;
    return true;
}

std::vector<engine::Vector2> TaskList::GetRewardPositions(int taskId) const {
    std::vector<engine::Vector2> positions;
    UiComponent* row = FindRowOf(taskId);
    if (!row) return positions;
    const auto& rewards = row->Get<engine::List>("list_reward");
    for (int i = 0; i < rewards.Count(); ++i) positions.push_back(CommonTools::GetGObjCenter(*rewards.ItemAt(i)));
    return positions;
}

void TaskList::Build(const std::vector<TaskItem>& tasks) {
    _list.ReturnAll();
    for (const TaskItem& task : tasks) {
        UiComponent& row = _list.TakeItem();
        StandStill(row);
        Fill(row, task);
    }
    if (!tasks.empty()) _list.ScrollTo(0);
}

void TaskList::Fill(UiComponent& row, const TaskItem& task) {
    const bool isTaken = task.State == TaskState::Receive;
    row.Data = task.TaskId;
    row.GetController("state").SetIndex(TaskTool::KindOf(GetRow<TaskCfg>(task.TaskId)) == TaskType::AllPeriodTask);
    row.Get("loader_mask").SetVisible(isTaken || !task.IsUnlock);
    row.Get("text_des").SetTitle(task.Title);
    row.Get("group_progress").SetVisible(!isTaken);
    row.Get("text_progress").SetTitle(ProgressText(task, _countColor));
    auto& bar = row.Get<engine::ProgressBar>("loader_progress");
    bar.SetMax(std::max(task.Progress[1], 1));
    bar.SetValue(task.Progress[0]);

    RewardMap rewards;
    for (const TaskRewardItem& reward : task.RewardList) AddIntDic(rewards, reward.Id, reward.Num);
    RewardList::Fill(row.Get<engine::List>("list_reward"), rewards);

    auto& button = row.Get<UiComponent>("btn_task");
    button.GetController("state").SetIndex(task.IsUnlock ? int(task.State) - 1 : lockedPage);
    button.Get("text_skip").SetTitle(Text(_goKey));
    button.Get("text_receive").SetTitle(Text(_claimKey));
    button.Get("text_lock").SetTitle(TaskTool::TaskText("Task_Unlock"));
    button.SetClick([this, taskId = task.TaskId] { _onTap(taskId); });
}

engine::Task<> TaskList::ShowListAnim(std::vector<TaskItem> tasks) {
    for (int i = 0; i < _list.Count(); ++i) {
        RowAt(i).SetTouchable(false);   // a claim now would be missing in the new rows
        RowAt(i).GetTransition("leave").Play();
    }
    co_await engine::DelayReal(swapMs);
    Build(tasks);
    for (int i = 0; i < _list.Count(); ++i) {
        RowAt(i).SetAlpha(0);
        RowAt(i).GetTransition("appear").Play(1, float(std::min(i, staggeredRows)) * staggerSeconds);
    }
}

engine::Task<> TaskList::TaskAnimation(int taskId, std::vector<TaskItem> tasks) {
    UiComponent* claimed = FindRowOf(taskId);
    if (!claimed) co_return;
    const engine::Completion<> gone = claimed->GetTransition("leave").Play();
    co_await gone;
    for (const TaskItem& task : tasks)
        if (UiComponent* row = FindRowOf(task.TaskId)) Fill(*row, task);

    // The rows below get their new positions at once, and then an animation moves them there from the old ones.
    const int place = _list.IndexOf(*claimed), last = _list.Count() - 1;
    _list.SetIndex(*claimed, last);
    for (int i = place; i < last; ++i) RowAt(i).GetTransition("close_up").Play();
    StandStill(*claimed);
    claimed->SetAlpha(0);
    claimed->GetTransition("appear").Play(1, GameConfig::TaskConfig::UpAnim);
}

UiComponent& TaskList::RowAt(int index) const { return static_cast<UiComponent&>(*_list.ItemAt(index)); }

UiComponent* TaskList::FindRowOf(int taskId) const {
    for (int i = 0; i < _list.Count(); ++i)
        if (RowAt(i).Data.Get<int>() == taskId) return &RowAt(i);
    return nullptr;
}

}   // namespace game
