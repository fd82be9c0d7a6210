/*
 * Connects the task features to the rest of the game: windows, city buttons, the daily reset, gift
 * delivery, pop-ups and a tutorial function. RegisterTasks runs one function per feature, and what
 * it hands over is mostly callbacks that ask TaskManager or the windows for their state when they
 * are called. Button ids given here are the ones that other files pass to CityEntries::Refresh, so
 * they must stay the same on both sides.
 */
#include "features/task/RegisterTasks.h"

#include "features/task/PeriodicTaskWindow.h"
#include "features/task/SevenDayGift.h"
#include "features/task/SevenDayTaskWindow.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "features/task/checkin/CheckInNewbieWindow.h"
#include "features/task/checkin/CheckInWindow.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardAnimWindow.h"
#include "ui_common/tools/ClassFuncs.h"

namespace game {

namespace {

// Looks up the icon's place each time it is called, because the window may be closed by then.
// Without the window there is no place to give, and the result is nullopt.
std::optional<engine::Vector2> PlaceOfPoints() {
    auto* window = GetWindow<PeriodicTaskPresenter>();
    return window ? std::optional(window->View().Points().GetIconPos()) : std::nullopt;
}

void RegisterPeriodicTasks() {
    UIManager::Register<PeriodicTaskPresenter>();
    // Runs on each new day. The second argument is true only if a new week begins as well, so the
    // weekly tasks outlast the days between.
    TimeManager::Ins().AddStep(DailyStep::Tasks,
                               [](const NewDay& day) { TaskManager::Ins().ResetPeriodicTask(true, day.IsNewWeek); });
    CityEntries::Register({.Id = "TaskDay",
                           .List = ECityListType::Right,
                           .Open = [](engine::Args) { ShowWindow<PeriodicTaskPresenter>(); },
                           .HasRedDot = [] { return TaskManager::Ins().GetPeriodicTaskBtnState(); }});
    // Both kinds of points fly to the same icon, as one window shows the daily and the weekly
    // tasks. GetPointsItem is called right here during registration, unlike the callbacks above.
    for (const SubTaskType type : {SubTaskType::DailyTask, SubTaskType::WeeklyTask})
        RegisterFlightTarget(TaskTool::GetPointsItem(type), PlaceOfPoints);
}

// The city's main-task panel stays hidden, so only the tutorial can tap it.
engine::Value MainTaskClick(BaseView&, const engine::Args&) {
    // Takes the same path as a tap on a task in a window, with the current main task's id. The
    // view and the arguments aren't needed, and the caller gets an empty value.
    TaskManager& tasks = TaskManager::Ins();
    tasks.TaskBtnClick(SubTaskType::MainTask, tasks.MainTaskData().MainTaskID);
    return {};
}

void RegisterFirstWeek() {
    UIManager::Register<SevenDayTaskPresenter>();
    // Paid gifts are granted through this callback, so the delivery doesn't depend on the task
    // window being open.
    PayTool::RegisterDelivery(SevenDayGift::ForPart, SevenDayGift::Delivery);
    // RemainSeconds receives the function itself, not its result, so the button can ask for the
    // time again.
    CityEntries::Register({.Id = "Task7Day",
                           .List = ECityListType::Left,
                           .Open = [](engine::Args) { ShowWindow<SevenDayTaskPresenter>(); },
                           .HasRedDot = [] { return TaskManager::Ins().GetSevenDaRedDot(); },
                           .RemainSeconds = TaskManager::GetSevenDaySeconds});
}

// Both check-in windows are registered, but the city button opens only CheckInPresenter. The same
// class decides through CheckPop whether the window may also pop up, and the push type limits that
// to once per lifetime.
void RegisterCheckIn() {
    UIManager::Register<CheckInPresenter>();
    UIManager::Register<CheckInNewbiePresenter>();
    CityEntries::Register({.Id = "CheckIn7",
                           .List = ECityListType::Right,
                           .Open = [](engine::Args) { ShowWindow<CheckInPresenter>(); },
                           .HasRedDot = CheckInStrip::CanCheckIn});
    FuncPushManager::Register({.Window = "CheckIn",
                               .PopViewType = EnterGamePopView::CheckIn,
                               .PushType = EPushType::OncePerLifetime,
                               .CheckFunc = CheckInPresenter::CheckPop,
                               .PostPopupAsync = CheckInStrip::WaitFinish});
}

}   // namespace

// The manager is registered ahead of the features whose callbacks use it.
void RegisterTasks() {
    GameModuleManager::Register<TaskManager>();
    RegisterPeriodicTasks();
    RegisterFirstWeek();
    RegisterCheckIn();
    // The function is registered under these two strings, so they must match the ones its caller
    // uses.
    CommonTools::AddClassFunc("City", "OnMainTaskCompleteClickGuide", MainTaskClick);
}

}   // namespace game
