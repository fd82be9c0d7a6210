// Plays a new player's first week by taps, and checks that he completes and claims every task in its time.
//
//     bench_tasks [seed]
//
// He is the free player of bench_month, who also makes the two purchases that tasks ask for.
// He pays on the last two days, so that no earlier task leans on them.
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/table/Rows.h"
#include "support/TempFolder.h"
#include "support/daily/Errands.h"
#include "support/daily/Routine.h"
#include "tables/TaskCfg.h"
#include "tables/TaskSevenDayCfg.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <atomic>
#include <map>

using namespace game;
using enum SubTaskType;
using TaskTool::SevenDays;

namespace {

constexpr int FirstPayDay = 6;
constexpr int LeastDays = 4;   // on which each daily task and box must be claimed

// A task or a point box, and how it stood at the end of each day.
struct Line {
    std::string Title;
    int Day = 0;   // on which a task of the first week opens
    std::vector<std::string> Progress = {};
    int DaysClaimed = 0;
};

using Lines = std::map<int, Line>;   // by task id; boxes come after the tasks

void Record(Lines& lines, SubTaskType type) {
    TaskManager& tasks = TaskManager::Ins();
    const auto add = [](Line& line, bool isClaimed, bool isDue, int progress) {
        line.Progress.push_back(isClaimed ? "ok" : isDue ? "due" : std::to_string(progress));
        line.DaysClaimed += isClaimed;
    };
    for (const auto& [id, task] : tasks.TasksOf(type)) {
        Line& line = lines[id];
        line.Title = fmt::format("{} {}", id, TaskTool::GetTaskItemByData(task, type).Title);
        if (type == SevenDayTask) line.Day = TaskTool::GetSevenTaskCfg(id)->Day;
        add(line, task.IsReceive == 1, task.IsCompleted == 1, task.Progress);
    }
    const std::vector<TaskBox> boxes = TaskTool::GetActivityRewards(type);
    for (size_t index = 0; const TaskBoxState state : tasks.GetBoxStates(type)) {
        const int points = boxes[index++].Activity;
        Line& line = lines[1'000'000 + points];
        line.Title = fmt::format("the box for {} points", points);
        add(line, state == TaskBoxState::Opened, state == TaskBoxState::Available, TaskManager::GetPoints(type));
    }
}

// Returns the number of lines that were claimed on too few days.
int Print(std::string_view heading, const Lines& lines, int leastDays) {
    fmt::print("\n     {:66}", heading);
    for (int day = 1; day <= SevenDays; ++day) fmt::print(" {:>5}", day);
    int missed = 0;
    for (const auto& [id, line] : lines) {
        const bool isMet = line.DaysClaimed >= leastDays;
        missed += !isMet;
        fmt::print("\n{:4} {:60.60} {:5} {:>5}", isMet ? "ok" : "MISS", line.Title,
                   line.Day > 0 ? fmt::format("day {}", line.Day) : "", fmt::join(line.Progress, " "));
    }
    fmt::print("\n");
    return missed;
}

}   // namespace

int main(int count, char** arguments) {
    const int seed = count > 1 ? std::atoi(arguments[1]) : 1;
    if (seed < 1) return fmt::print("usage: bench_tasks [seed]\n"), 2;

    setenv("LC_ALL", "C", true);
    std::atomic<int> errors = 0;
    const engine::LogListener listener(
        [&](engine::LogLevel level, std::string_view) { errors += level >= engine::LogLevel::Error; });
    const TempFolder device;
    Lines daily, week;
    size_t rows = 0, walked = 0;
    int day = 1, paidOnDay = 0;
    const auto runErrands = [&](DailyPlayer& player) {
        errands::WatchDailyVideo(player);
        if (day >= FirstPayDay && std::exchange(paidOnDay, day) != day) errands::BuyDiamonds(player);
        player.GoToHarbour();
        RunErrands(player);
    };
    const auto takeStock = [&](DailyPlayer&) {
        Record(daily, DailyTask);
        Record(week, SevenDayTask);
        rows = AllRows<TaskCfg>().size();
        walked = TaskManager::Ins().TasksOf(DailyTask).size() + TaskManager::Ins().TasksOf(SevenDayTask).size();
    };
    const Routine routine{device.Path(), seed, runErrands, takeStock};
    try {
        for (; day <= SevenDays; ++day) routine.PlayDay(day - 1);
    } catch (const Stuck& stuck) {
        return fmt::print("STUCK {}\n", stuck.what()), 1;
    }

    const int missed = Print("Daily tasks", daily, LeastDays) + Print("The first week", week, 1);
    errors += testing::UnitTest::GetInstance()->ad_hoc_test_result().total_part_count();
    fmt::print("\n{} of {} rows walked, {} missed, {} errors logged\n", walked, rows, missed, errors.load());
    return walked == rows && missed == 0 && errors == 0 ? 0 : 1;
}
