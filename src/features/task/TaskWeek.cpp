// The clock of the first week, and the red dots of the city's two task buttons.

#include "data/player/PlayerManager.h"
#include "engine/text/Date.h"
#include "features/task/SevenDayGift.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {

namespace {

using enum SubTaskType;
using TaskTool::SevenDays;

bool IsUnlocked(PlayerSystemUnlock feature) { return SystemUnlockManager::Ins().CheckSystemUnlock(feature); }
bool IsDue(const NewTaskStruct& task) { return TaskTool::GetTaskState(task) == TaskState::Completed; }

}   // namespace

void TaskManager::InitSevenDayTimer() {
    const int64_t seconds = GetSevenDaySeconds();
    _secondsLeft = seconds > 0 ? seconds : -1;
}

void TaskManager::OnFocus(bool hasFocus) {
    if (hasFocus && IsUnlocked(PlayerSystemUnlock::Task7Day) && GetSevenDaySeconds() > 0) InitSevenDayTimer();
}

// If the week ends while the game runs, the time left stays at 0 and the tasks count until the next start. If the clock
// jumps past the end, the week is over at once.
void TaskManager::CheckSevenDay() {
    if (_secondsLeft < 1) return;
    _secondsLeft = std::max<int64_t>(GetSevenDaySeconds(), -1);
    const int days = GetUnlockedDays();
    if (std::exchange(_unlockedDays, days) != days || _secondsLeft < 1) CityEntries::Refresh("Task7Day");
}

int64_t TaskManager::GetSevenDaySeconds() {
    return SevenDays * engine::SecondsPerDay - PlayerManager::Ins().GetSevenTime();
}

int TaskManager::GetUnlockedDays() {
    return int(std::clamp<int64_t>(PlayerManager::Ins().GetSevenTime() / engine::SecondsPerDay + 1, 1, SevenDays));
}

bool TaskManager::HasCompletedTask(int day) {
    return std::ranges::any_of(TaskTool::GetSevenTask(day), [this](int id) {
        return IsDue(TasksOf(SevenDayTask).Get(id)) || IsDue(TasksOf(SevenDayWelfare).Get(id));
    });
}

bool TaskManager::GetSevenDayDaysRedDot() {
    if (GetSevenDaySeconds() <= 0) return false;
    for (int day = 1; day <= GetUnlockedDays(); ++day)
        if (HasCompletedTask(day) || SevenDayGift::HasRedDot(day)) return true;
    return false;
}

bool TaskManager::GetSevenDaRedDot() {
    return IsUnlocked(PlayerSystemUnlock::Task7Day) &&
           (GetSevenDayDaysRedDot() || std::ranges::count(GetBoxStates(SevenDayTask), TaskBoxState::Available) > 0);
}

bool TaskManager::GetDailyRedDot() { return std::ranges::any_of(TasksOf(DailyTask).Values(), IsDue); }

bool TaskManager::GetPeriodicTaskBtnState() { return IsUnlocked(PlayerSystemUnlock::TaskDay) && GetDailyRedDot(); }

}   // namespace game
