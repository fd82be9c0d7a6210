// Plays a free player's first weeks by taps, prints a line a day and one a month, and checks the marks of docs/pace.md.
//
//     bench_month [days] [seed] [--battles] [--life folder] [--away days]
//
// A battle is printed as W, - or = on the ladder, and as his place in auto-chess. Marks for days that the run doesn't
// reach are left out. --battles lists the pop-ups too.
//
// --life keeps his game in a folder, and goes on with the one that is there. --away lets him return after a pause:
//
//     bench_month 60 1 --life veteran && bench_month 20 1 --life veteran --away 400
#include "Ratio.h"

#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/task/TaskManager.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "support/TempFolder.h"
#include "support/daily/Errands.h"
#include "support/daily/Routine.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HeroCfg.h"
#include "tables/SystemUnlockCfg.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <atomic>
#include <fstream>
#include <map>
#include <set>

using namespace game;
using errands::Held;

namespace {

// Plays a player's days one after another and judges how his game has grown. For each day main
// calls PlayDay, which lets Routine play it, gathers the pop-ups on the way and has TakeStock read
// the game's state at the end. Most figures are therefore totals, and the printing and checking
// functions get a day's or a month's gain by subtracting what Days::Before returns. Marks counts
// the figures out of range; the exit code is 0 if there are none, 1 for a miss or a stuck player,
// and 2 for wrong arguments.
constexpr int NeverUnlocks = 2;   // SystemUnlockCfg::Type1
constexpr int StartHeroes = 9, DayOfLastHero = 90, MonthLength = 30, DaysOfSteadyGrowth = 60;
constexpr size_t MeaningfulDays = 20;               // a share of wins says little before a hundred battles
constexpr std::string_view Notice = "FuncUnlock";   // the window that announces a feature
constexpr std::string_view DaysLived = "days";      // a file beside his game

// What the player did on a day, and what he had at its end.
struct Day {
    std::vector<FoughtBattle> Battles;
    std::vector<std::string> Greetings;   // the longest row of pop-ups at a start of the game
    int Cups = 0, Rank = 0, Level = 0;
    int Heroes = 0, AllHeroes = 0, LevelSum = 0;
    // The average level of the heroes in his line-up.
    double CrewLevel = 0;
    std::set<int> Crew, Owned;
    int Charts = 0, Gold = 0, Diamonds = 0, GoldEarned = 0, DiamondsEarned = 0;   // earned: since his first day
    std::set<std::string> Open, Closed;     // features; those that never open are in neither
    int Notices = 0, NoticesSeen = 0;       // open features that have one; those shown today
    std::map<int, std::string> TasksLeft;   // daily tasks without their reward, and how far they are; not locked ones
    double HeapMb = 0, SaveMs = 0, SaveKb = 0;
};

// Ties an index to the day's number in his life: with First = 461, index 2 is day 463. Before(0)
// returns Start, so the first day of a run can be compared like the others.
struct Days : std::vector<Day> {
    int Number(size_t index) const { return First + int(index); }
    const Day& Before(size_t index) const { return index == 0 ? Start : (*this)[index - 1]; }

    int First = 1;   // his first day is day 1
    Day Start;       // what he had before the first of these
};

// The days of one of his months that the run has played.
struct Month {
    int Number = 0;
    // Indexes into Days, not day numbers; End is one past the last day.
    size_t Begin = 0, End = 0;
};

// The best of several, as the disk has other work too.
double MeasureSaveMs() {
    double best = 1e9;
    // The two calls hand over the current data outside the timed part, so only the write is
    // measured. A failed write throws, as it would otherwise pass for a quick one.
    for (int round = 0; round < 9; ++round) {
        GetData<PlayerDB>().SaveNow();
        HeroSystemManager::Ins().SaveData();
        best = std::min(best, bench::Milliseconds([] {
                            if (!LocalDataManager::Ins().WriteNow()) throw std::runtime_error("the save failed");
                        }));
    }
    return best;
}

// Expects a fresh Day: LevelSum, CrewLevel, Notices and SaveKb are added to, so a second call on
// the same Day would double them.
void TakeStock(Day& day) {
    const PlayerDB& player = GetData<PlayerDB>();
    day.Cups = player.CupNum;
    day.Rank = RankTool::GetMainRank(day.Cups)->ID;
    day.Level = player.Lv;
    day.AllHeroes = int(AllRows<HeroCfg>().size());
    for (const auto& hero : HeroSystemManager::Ins().GetAllUnlockedHeros())
        day.Owned.insert(hero->Cid), day.LevelSum += hero->Lv;
    day.Heroes = int(day.Owned.size());
    const HeroList crew = HeroRoleManager::Ins().GetLineUp();
    // Each hero adds his share of the average: levels 4, 5 and 6 give 5. An empty line-up leaves 0
    // and divides nothing.
    for (const auto& hero : crew) day.Crew.insert(hero->Cid), day.CrewLevel += hero->Lv / double(crew.size());
    day.Charts = Held(AllRows<TechnologyCfg>()[0].Resource[0]);
    day.Gold = Held(GameConfig::ItemId::Gold);
    day.Diamonds = Held(GameConfig::ItemId::Diamond);
    day.GoldEarned = player.GetItmesNum->Get(GameConfig::ItemId::Gold);
    day.DiamondsEarned = player.GetItmesNum->Get(GameConfig::ItemId::Diamond);
    for (const auto& [feature, row] : SystemUnlockManager::Ins().AllSystemUnlockCfgDict()) {
        if (row->Type1 == NeverUnlocks) continue;
        const bool isOpen = SystemUnlockManager::Ins().CheckSystemUnlock(feature);
        (isOpen ? day.Open : day.Closed).emplace(row->SystemUnlock);
        day.Notices += isOpen && SystemUnlockManager::HasNotice(*row);
    }
    const std::vector<TaskItem> tasks = TaskManager::Ins().GetPeriodicTaskData(SubTaskType::DailyTask);
    // The first task's state stands for the whole list: once its reward is taken, a task in state
    // Skip no longer counts as left. The list must not be empty.
    const bool isAllDone = tasks.front().State == TaskState::Receive;   // one for which he lacks the gold may be open
    for (const TaskItem& task : tasks)
        if (task.IsUnlock && task.State != TaskState::Receive && !(isAllDone && task.State == TaskState::Skip))
            day.TasksLeft[task.TaskId] = fmt::format("{}/{}", task.Progress[0], task.Progress[1]);
    // Bytes in use on the heap plus those in separately mapped blocks; freed memory that the
    // allocator keeps isn't included.
    day.HeapMb = double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6;
    day.SaveMs = MeasureSaveMs();
    for (const SavedText& text : LocalDataManager::Ins().StoredTexts()) day.SaveKb += double(text.Json.size()) / 1e3;
}

// The errands callback can run several times a day, so it keeps the longest row of greetings but
// adds up the notices. The battles' pop-ups are counted after the day, from the list that Routine
// returns.
Day PlayDay(const std::filesystem::path& device, int number, int seed, Day& start) {
    Day day;
    const auto errands = [&](DailyPlayer& player) {
        // Only a continued life gets here with 0 heroes, as main fills in Start for a new one. His
        // stock is taken before the first errands, or their gains would be missing from the first
        // day.
        if (start.Heroes == 0) TakeStock(start);
        if (player.Greetings.size() > day.Greetings.size()) day.Greetings = player.Greetings;
        // Taking the greetings away keeps the next call from counting them again. The copy above
        // has to come first.
        day.NoticesSeen += int(std::ranges::count(std::exchange(player.Greetings, {}), Notice));
        errands::WatchDailyVideo(player);
        player.GoToHarbour();
        RunErrands(player);
    };
    const Routine routine{device, seed, errands, [&](DailyPlayer&) { TakeStock(day); }};
    // Routine gets the days counted from 0, so his day 1 is passed as 0.
    day.Battles = routine.PlayDay(number - 1);
    for (const FoughtBattle& battle : day.Battles) day.NoticesSeen += int(std::ranges::count(battle.PopUps, Notice));
    return day;
}

// Of the ladder battles after his first day.
double PercentWon(const Days& days, const Month& month) {
    // Without such battles the share is 0, not a division by zero.
    int won = 0, fought = 0;
    for (size_t index = month.Begin; index < month.End; ++index)
        for (const FoughtBattle& battle : days[index].Battles)
            if (!battle.IsAutoChess && days.Number(index) > 1) ++fought, won += battle.IsWon;
    return fought > 0 ? 100.0 * won / fought : 0;
}

// Months follow the day's number, not the index: day 30 is in month 1, day 31 in month 2, day 461
// in month 16. The first month of a continued life can therefore be a short one.
std::vector<Month> MonthsOf(const Days& days) {
    std::vector<Month> months;
    for (size_t index = 0; index < days.size(); ++index) {
        const int number = (days.Number(index) - 1) / MonthLength + 1;
        if (months.empty() || months.back().Number != number) months.push_back({number, index});
        // Moves on with each day, so End is right even for a month that the run breaks off.
        months.back().End = index + 1;
    }
    return months;
}

// Prints the last day in the list, so it is called after each day is added. The share of wins is
// that of his month so far.
void PrintDay(const Days& days, bool withBattles) {
    const Day &day = days.back(), &before = days.Before(days.size() - 1);
    std::string results, opened;
    for (const FoughtBattle& battle : day.Battles) {
        // A place is printed as a single digit, so it has to stay below ten.
        results += battle.IsAutoChess ? char('0' + battle.Place) : battle.IsWon ? 'W' : battle.IsTied ? '=' : '-';
        if (withBattles) fmt::print("      {} {}\n", results.back(), fmt::join(battle.PopUps, " "));
    }
    if (withBattles) fmt::print("      at a start: {}\n", fmt::join(day.Greetings, " "));
    // A new player's Start has a count of heroes but no ids; without the first test, all his
    // heroes of day 1 would be listed as new.
    for (const int hero : day.Owned)
        if (!before.Owned.empty() && !before.Owned.contains(hero)) opened += fmt::format(" {}", hero);
    for (const std::string& feature : day.Open)
        if (!before.Open.contains(feature)) opened += " " + feature;
    for (const auto& [task, progress] : day.TasksLeft) opened += fmt::format(" ({} left at {})", task, progress);
    // Upgrades are levels beyond a hero's first, so a new hero at level 1 adds none. From 9 heroes
    // with 12 levels to 11 with 17: 17 - 11 - 12 + 9 = 3.
    fmt::print("{:3} {:7} {:4.0f} {:5} {:4} {:5} {:6} {:5.1f} {:8} {:6} {:6} {:5} {:5} {:5.0f} {:5.1f} {:4.0f} {}\n",
               days.Number(days.size() - 1), results, PercentWon(days, MonthsOf(days).back()), day.Cups, day.Rank,
               day.Level, day.Heroes, day.CrewLevel, day.LevelSum - day.Heroes - before.LevelSum + before.Heroes,
               day.Gold, day.GoldEarned - before.GoldEarned, day.Diamonds, day.DiamondsEarned - before.DiamondsEarned,
               day.HeapMb, day.SaveMs, day.SaveKb, opened);
    // Shows the day at once even when the output goes to a file or a pipe.
    std::fflush(stdout);
}

void PrintMonths(const Days& days) {
    fmt::print("\nmonth won% heroes upgrades charts  daily tasks left open, and on how many days\n");
    for (const Month& month : MonthsOf(days)) {
        // Gains are counted from the eve of the month, but charts are what he holds at its end.
        const Day &last = days[month.End - 1], &before = days.Before(month.Begin);
        fmt::print("{:5} {:4.0f} {:6} {:8} {:6} ", month.Number, PercentWon(days, month), last.Heroes - before.Heroes,
                   last.LevelSum - last.Heroes - before.LevelSum + before.Heroes, last.Charts);
        // A task left open on three days is printed as its id and 3.
        std::map<int, int> open;
        for (size_t index = month.Begin; index < month.End; ++index)
            for (const auto& [task, progress] : days[index].TasksLeft) ++open[task];
        for (const auto& [task, dayCount] : open) fmt::print(" {}:{}", task, dayCount);
        fmt::print("\n");
    }
    fmt::print("\n");
}

class Marks {
public:
    // Both ends belong to the range, so equal ends ask for an exact figure. A figure that is not a
    // number fails both comparisons and counts as missed.
    void Check(std::string_view name, double figure, double least, double most) {
        const bool isMet = least <= figure && figure <= most;
        Missed += !isMet;
        fmt::print("{:4} {:52} {:6.1f}  ({} to {})\n", isMet ? "ok" : "MISS", name, figure, least, most);
    }

    int Missed = 0;
};

// Features open by trophies, which a lost battle doesn't bring.
int CountWinsWithNews(const Days& days, int wins) {
    // wins goes down only at a won ladder battle, as the tests before it cut the condition short.
    // Once it is used up, later wins add nothing.
    int count = 0;
    for (const Day& day : days)
        for (const FoughtBattle& battle : day.Battles)
            if (battle.IsWon && !battle.IsAutoChess && wins-- > 0)
                count += std::ranges::count(battle.PopUps, Notice) > 0;
    return count;
}

// Stops at the first day that begins with all heroes owned, as no wait is possible after it.
// Totals of 9, 11, 11, 11 and 12 give waits of 0, 1, 2 and 0, so the longest is 2.
int LongestWaitForHero(const Days& days) {
    int longest = 0, wait = 0;
    for (size_t index = 0; index < days.size() && days.Before(index).Heroes < days[index].AllHeroes; ++index) {
        wait = days.Before(index).Heroes == days[index].Heroes ? wait + 1 : 0;
        longest = std::max(longest, wait);
    }
    return longest;
}

// Without a single game both figures are 0 / 0, which Check counts as missed.
void CheckAutoChess(Marks& marks, const Days& days) {
    double games = 0, firsts = 0, places = 0;
    for (const Day& day : days)
        for (const FoughtBattle& battle : day.Battles)
            if (battle.IsAutoChess) ++games, firsts += battle.Place == 1, places += battle.Place;
    marks.Check("auto-chess: % of first places", 100 * firsts / games, 5, 50);
    marks.Check("auto-chess: average place", places / games, 2.2, 5.5);
}

// Applies only to a life that begins with this run, and needs two battles on the first day.
void CheckFirstDays(Marks& marks, const Days& days) {
    if (days.First > 1) return;
    const Day& first = days.front();
    marks.Check("seconds until the guided battle", first.Battles[0].StartSecond, 0, 30);
    marks.Check("guided battles won", first.Battles[0].IsWon, 1, 1);
    marks.Check("minutes until the second battle", first.Battles[1].StartSecond / 60, 0, 10);
    // A run of one day may not reach five wins with news, so one is enough there.
    marks.Check("of the first five wins, followed by a new feature", CountWinsWithNews(days, 5),
                days.size() < 2 ? 1 : 5, 5);
    marks.Check("day 1: rank", first.Rank, 2, 5);
    marks.Check("day 1: new heroes", first.Heroes - StartHeroes, 2, 5);
    marks.Check("day 1: offers for money open", double(first.Open.count("FirstRecharge")), 0, 0);
    if (days.size() < 3) return;
    // The count is 1 or 0, so a closed season pass is taken off and anything else closed misses
    // the mark.
    marks.Check("day 3: features closed, besides the season pass",
                double(days[2].Closed.size() - days[2].Closed.count("ArenaSeasonPass")), 0, 0);
}

void CheckEveryDay(Marks& marks, const Days& days) {
    int battles = 0, crowded = 0, idle = 0, earlyIdle = 0, lateIdle = 0, crowdedStarts = 0;
    // Begins with the features announced before the run. Adding those shown on each day must give
    // exactly the number open at the end, so one that is left out or shown twice misses the mark.
    int notices = days.Start.Notices, unfinished = 0;
    for (size_t index = 0; const Day& day : days) {
        for (const FoughtBattle& battle : day.Battles) ++battles, crowded += battle.PopUps.size() > 2;
        const Day& before = days.Before(index);
        // The same sum of extra levels as on the day before means no upgrade, and lengthens the
        // row of idle days.
        idle = day.LevelSum - day.Heroes == before.LevelSum - before.Heroes ? idle + 1 : 0;
        // The index moves on here, after Before has used it. A row that crosses day 60 counts in
        // full for the later period: idle on days 59 to 61 gives 2 early and 3 late.
        int& longest = days.Number(index++) <= DaysOfSteadyGrowth ? earlyIdle : lateIdle;
        longest = std::max(longest, idle);
        crowdedStarts += day.Greetings.size() > 3;
        notices += day.NoticesSeen;
        unfinished += !day.TasksLeft.empty();
    }
    marks.Check("features announced", notices, days.back().Notices, days.back().Notices);
    // The allowance grows with the run: 30 days permit 1 + 7 = 8.
    marks.Check("days with more than three pop-ups at a start", crowdedStarts, 0, 1 + int(days.size()) / 4);
    marks.Check("battles followed by more than two pop-ups", crowded, 0, 2 + battles / 60);
    marks.Check("most days in a row without an upgrade, at first", earlyIdle, 0, 0);
    marks.Check("the same from the third month on", lateIdle, 0, 1);
    marks.Check("days on which he left a daily task", unfinished, 0, 0);
}

void CheckMonths(Marks& marks, const Days& days) {
    if (days.size() < MeaningfulDays) return;
    // If the pass never opens, the search ends at end() and the figure is the number of days plus
    // one. That is at least 21 here, so the mark is missed.
    const auto season = std::ranges::find_if(days, [](const Day& day) { return day.Open.contains("ArenaSeasonPass"); });
    if (days.First == 1) marks.Check("day on which the season pass opens", double(season - days.begin() + 1), 10, 20);
    // Months with fewer than 20 played days are passed over, at either end of the run.
    for (const Month& month : MonthsOf(days))
        if (month.End - month.Begin >= MeaningfulDays)
            marks.Check(fmt::format("month {}: % of ladder battles won", month.Number), PercentWon(days, month), 45,
                        65);
    marks.Check("most days in a row without a new hero", LongestWaitForHero(days), 0, 12);
    if (days.Number(days.size() - 1) >= DayOfLastHero)
        marks.Check("heroes still missing", days.back().AllHeroes - days.back().Heroes, 0, 0);
    CheckAutoChess(marks, days);
    // Counts from the fifth day of this run, which in a continued life isn't his day 5. The check
    // for 20 days above makes sure that it exists, as it does the two weeks compared below.
    marks.Check("MB of memory gained since day 5", days.back().HeapMb - days[4].HeapMb, -100, 20);
    // The quickest save of a week, so that a single busy day of the disk doesn't decide.
    const auto quickest = [](auto from, auto to) {
        return std::ranges::min_element(from, to, {}, &Day::SaveMs)->SaveMs;
    };
    marks.Check("ms that a save has slowed since the first week",
                quickest(days.end() - 7, days.end()) - quickest(days.begin(), days.begin() + 7), -100, 2);
    if (days.size() < MonthLength || days.First > 1) return;
    // Sets of ids, so the same heroes in another order are one crew.
    std::set<std::set<int>> crews;
    for (const Day& day : days) crews.insert(day.Crew);
    marks.Check("day 30: % of the heroes owned", 100.0 * days[29].Heroes / days[29].AllHeroes, 55, 80);
    marks.Check("crews tried", double(crews.size()), 4, double(days.size()));
}

}   // namespace

int main(int count, char** arguments) {
    std::vector<std::string> given(arguments + 1, arguments + count);
    // Removes an option together with its value, so the rest can be read by position: "60 1 --life
    // veteran" leaves 60 and 1. A missing option, or one with nothing behind it, gives an empty
    // text.
    const auto take = [&](std::string_view option) -> std::string {
        const auto found = std::ranges::find(given, option);
        if (given.end() - found < 2) return "";
        const std::string value = found[1];
        given.erase(found, found + 2);
        return value;
    };
    const std::string life = take("--life"), away = take("--away");
    const bool withBattles = std::erase(given, "--battles") > 0;
    const int dayCount = given.size() > 0 ? std::atoi(given[0].c_str()) : 30;
    const int seed = given.size() > 1 ? std::atoi(given[1].c_str()) : 1;
    // atoi turns a word into 0, so a mistyped option in first or second place ends up here too.
    if (dayCount < 1 || seed < 1 || given.size() > 2)
        return fmt::print("usage: bench_month [days] [seed] [--battles] [--life folder] [--away days]\n"), 2;

    setenv("LC_ALL", "C", true);
    // Atomic, as messages may be logged from other threads.
    std::atomic<int> errors = 0;
    const engine::LogListener listener(
        [&](engine::LogLevel level, std::string_view) { errors += level >= engine::LogLevel::Error; });
    const TempFolder temporary;
    const std::filesystem::path device = life.empty() ? temporary.Path() : std::filesystem::absolute(life);
    std::filesystem::create_directories(device);
    Days days;
    int daysLived = 0;
    // 60 days lived and 400 away make the next day number 461. A new player gets one level for
    // each of his heroes, so his upgrades start at 0, and the count also tells PlayDay that Start
    // is filled.
    if (std::ifstream(device / DaysLived) >> daysLived)
        days.First = daysLived + 1 + std::atoi(away.c_str());
    else
        days.Start.Heroes = days.Start.LevelSum = StartHeroes;
    fmt::print(
        "day battles won%  cups rank level heroes  crew upgrades   gold  +gold  gems +gems    MB    ms   kB  opened\n");
    try {
        while (int(days.size()) < dayCount) {
            days.push_back(PlayDay(device, days.Number(days.size()), seed, days.Start));
            // Written after each finished day, so a run that stops early can be continued from the
            // day after it.
            std::ofstream(device / DaysLived) << days.Number(days.size() - 1);
            PrintDay(days, withBattles);
        }
    } catch (const Stuck& stuck) {
        return fmt::print("STUCK {}\n", stuck.what()), 1;
    }

    PrintMonths(days);
    Marks marks;
    CheckFirstDays(marks, days);
    CheckEveryDay(marks, days);
    CheckMonths(marks, days);
    // Failed checks of the test library outside a test are kept in its ad hoc result, and count
    // like logged errors.
    marks.Check("errors logged", errors + testing::UnitTest::GetInstance()->ad_hoc_test_result().total_part_count(), 0,
                0);
    fmt::print("{} marks missed\n", marks.Missed);
    return marks.Missed == 0 ? 0 : 1;
}
