/*
 * Builds samples of the daily, weekly and seven-day task windows and of the check-in windows. The
 * state is reached mostly as a player would reach it: trophies unlock features, the clock is moved
 * by whole days, and progress, clicks and claims go through the managers. The clock and the data
 * are shared by the samples, so each helper works from whatever the one before has left.
 */
#include "data/blocks/CheckInData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "features/task/PeriodicTaskWindow.h"
#include "features/task/SevenDayTaskWindow.h"
#include "features/task/TaskManager.h"
#include "features/task/checkin/CheckInStrip.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace tools {

using namespace game;
using engine::Args;
using enum SubTaskType;

namespace {

// Moves the game clock relative to its present time; a negative count moves it back.
void PassDays(int days) { TimeManager::SetSeconds(TimeManager::GetCurSeconds() + days * engine::SecondsPerDay); }

// The refresh reads the new trophy count, so the write has to come first.
void Reach(int trophies) {
    GetData<PlayerDB>().MaxCupNum = trophies;
    SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState();
}

Args BusyDay() {
    Reach(120);
    TaskManager& tasks = TaskManager::Ins();
    for (const auto& [id, done] : {std::pair{1002, 2}, {1003, 3}, {1004, 162}, {1005, 80}, {1008, 760}})
        tasks.RefreshTaskProgress(DailyTask, id, done);
    tasks.TaskBtnClick(DailyTask, 1001);
    RewardTools::ReceiveCommonItem(100005, "", 40);
    tasks.MainTaskData().RefreshDailyReward(0, true);
    return {};
}

Args OnDay(int day) {
    Reach(120);
    // Only the difference is passed, so the samples may come in any order: with three days
    // unlocked, OnDay(1) moves the clock by -2 days and OnDay(4) by +1.
    PassDays(day - TaskManager::GetUnlockedDays());
    TaskManager::Ins().RefreshTaskProgress(SevenDayTask, 3012, 2);
    TaskManager::Ins().RefreshTaskProgress(SevenDayTask, 3013, 200);
    TaskManager::Ins().MainTaskData().SevenDayTasks.Edit()[3011].IsReceive = 1;
    // The amount grows with the day: 120 on day 3 and 280 on day 7.
    RewardTools::ReceiveCommonItem(100007, "", 40 * day);
    return {};
}

// The day shown need not be the current one: the "expired" sample stands on day 7 and opens the
// gift of day 2.
engine::Callback<void()> ShowGift(int day) {
    return [day] { GetWindow<SevenDayTaskPresenter>()->ClickSwitchBtn(day, SevenDayTab::Gift); };
}

// Claims once a day. CheckedIn(2) claims twice and moves the clock two days, so a third claim is
// due; CheckedIn(4, false) claims four times but moves it only three, which leaves the window on
// the day of the last claim.
Args CheckedIn(int days, bool isNextDay = true) {
    for (auto& [type, strip] : GetData<CheckInData>().CheckInDict.Edit()) strip.dates.clear();   // of an earlier sample
    for (int day = 1; day <= days; ++day) {
        CheckInStrip::Claim();
        if (day < days || isNextDay) PassDays(1);
    }
    return {};
}

}   // namespace

std::vector<WindowSample> TaskSamples() {
    // Looks the window up anew at each call, so the samples can copy this lambda before any window
    // exists.
    const auto periodic = [] { return GetWindow<PeriodicTaskPresenter>(); };
    return {{"PeriodicTask", "busy", BusyDay},
            {"PeriodicTask", "preview", BusyDay, false, [=] { periodic()->View().Points().ShowBoxReward(4); }},
            {"PeriodicTask", "weekly", BusyDay, false, [=] { periodic()->SwitchTag(WeeklyTask); }},
            {"SevenDayTask", "tasks", [] { return OnDay(3); }},
            {"SevenDayTask", "free", [] { return OnDay(1); }, false, ShowGift(1)},
            {"SevenDayTask", "money", [] { return OnDay(4); }, false, ShowGift(4)},
            {"SevenDayTask", "diamonds", [] { return OnDay(7); }, false, ShowGift(7)},
            {"SevenDayTask", "expired", [] { return OnDay(7); }, false, ShowGift(2)},
            {"CheckIn", "due", [] { return CheckedIn(2); }},
            {"CheckIn", "last", [] { return CheckedIn(6); }},
            {"CheckIn", "taken", [] { return CheckedIn(4, false); }},
            {"CheckInNewbie", "due", [] { return CheckedIn(2); }}};
}

}   // namespace tools
