#include "data/player/IntradayData.h"
#include "data/player/PlayerManager.h"
#include "engine/storage/Files.h"
#include "engine/ui/UiRoot.h"
#include "features/shop/MonthCardTool.h"
#include "features/task/PeriodicTaskWindow.h"
#include "features/task/SevenDayGift.h"
#include "features/task/SevenDayTaskWindow.h"
#include "features/task/TaskFixture.h"
#include "features/task/TaskTool.h"
#include "features/task/checkin/CheckInNewbieWindow.h"
#include "features/task/checkin/CheckInWindow.h"
#include "framework/event/EventConfig.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/LocalGameServices.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "support/ServedTables.h"
#include "support/TestTables.h"
#include "support/daily/Screen.h"
#include "tables/CheckInComplexCfg.h"
#include "tables/TaskCfg.h"
#include "tables/TaskComplexCfg.h"
#include "tables/TaskSevenDayCfg.h"
#include "tables/TaskStageRewardCfg.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/tools/ClassFuncs.h"

#include <regex>

using namespace game;
using enum SubTaskType;
using enum TaskBoxState;

namespace {

enum Daily { LogIn = 1001, TwoBattles, FourBattles, Kills, Merges, SpendGold = 1008, Research = 1011, AllDaily = 1099 };
enum Week { FirstLogIn = 3011, FirstKills = 3013, SecondLogIn = 3021, WeekKills = 3042, FirstPurchase = 3065 };
enum { Chart = 100127, SilverKey = 100130, GoldKey = 100132, PatrolPass = 100140, Stamp = 104002, Forever = 1'000'000 };

NewTaskStruct Stored(SubTaskType type, int id) { return TaskManager::Ins().TasksOf(type).Get(id); }
void Complete(SubTaskType type, int id) { TaskManager::Ins().RefreshTaskProgress(type, id, Forever); }

std::vector<int> IdsOf(const std::vector<TaskItem>& tasks) {
    std::vector<int> ids;
    for (const TaskItem& task : tasks) ids.push_back(task.TaskId);
    return ids;
}

using DailyTasks = TaskFixture;
using FirstWeek = TaskFixture;
using CheckInWindow = TaskFixture;

TEST_F(DailyTasks, ADailyTaskThatCantBeDoneIsLockedAndLeftOutOfAll) {
    StartAsSailor();
    Give(Chart, -Held(Chart));
    const auto taskOf = [](int id) {
        return TaskTool::GetTaskItemByData(Tasks().TasksOf(DailyTask).Get(id), DailyTask);
    };
    const int others = taskOf(AllDaily).Progress[1];
    EXPECT_FALSE(taskOf(Research).IsUnlock) << "he has no charts to study";
    Give(Chart, 100);
    EXPECT_TRUE(taskOf(Research).IsUnlock);
    EXPECT_EQ(taskOf(AllDaily).Progress[1], others + 1);
    ZaveDedi::EventMgr().Send(EventConfig::OnPowerUpgrade);
    Give(Chart, -100);
    EXPECT_TRUE(taskOf(Research).IsUnlock) << "it is done";
    EXPECT_EQ(taskOf(AllDaily).Progress[1], others + 1);
}

TEST_F(DailyTasks, WhatIsSoldOrSpentCanCompleteTheTaskOfAllTasks) {
    constexpr int raise = 1010, pollyChip = 100310;
    StartAsSailor();
    for (const int item : {int(Chart), pollyChip, int(Gold)}) Give(item, 5000 - Held(item));
    for (const int id : Tasks().TasksOf(DailyTask).Keys())
        if (id != Research && id != raise && id != AllDaily) Complete(DailyTask, id);
    for (const NewTaskStruct& task : Tasks().TasksOf(DailyTask).Values())
        if (task.IsCompleted == 1) Tasks().TaskBtnClick(DailyTask, task.TaskID);
    Give(Gold, -Held(Gold));   // he can't pay for a level
    EXPECT_TRUE(TaskTool::IsTaskOpen(DailyTask, raise, false)) << "he can still earn the gold";
    Give(Chart, 1 - Held(Chart));
    Wait(0.1);
    EXPECT_FALSE(HasDot("TaskDay")) << "he can still learn a technology";

    TapEntry("Bag");
    const std::vector<ItemsStruct> bag = BackpackPresenter::ShownItems();
    game->Tap("BackpackWin/list_content/" +
              std::to_string(std::ranges::find(bag, int(Chart), &ItemsStruct::Id) - bag.begin()));
    Wait(0.5);
    for (const char* button : {"ResPopWin/btn_sell", "GoodTipsWin/btn_submit"}) game->Tap(button);
    CloseAll();
    Give(Chart, 1);
    EXPECT_TRUE(HasDot("TaskDay")) << "what is due stays due";
    const int diamonds = Held(Diamond);
    TapEntry("TaskDay");
    game->Tap("TaskPeriodicWin/list_periodic/0/btn_task");
    EXPECT_EQ(Held(Diamond), diamonds + 30);
}

TEST_F(DailyTasks, AreClaimedByTapsAndTheirPointsOpenAllDueBoxesAtOnce) {
    StartAsSailor();
    EXPECT_TRUE(HasDot("TaskDay"));
    for (const int id : {TwoBattles, FourBattles}) Complete(DailyTask, id);
    TapEntry("TaskDay");
    const std::string list = "ActMain/comp_periodicTask/list_periodic";
    const auto rowAt = [&](int index) {
        return GetWindow<PeriodicTaskPresenter>()->View().Part<engine::List>(list).ItemAt(index)->Data.Get<int>();
    };
    EXPECT_EQ(rowAt(0), AllDaily);
    game->Tap("TaskPeriodicWin/box1");
    EXPECT_TRUE(GetWindow<PeriodicTaskPresenter>()->View().Part("ActMain/comp_periodicTask/comp_box_reward").IsShown());
    EXPECT_EQ(Held(Stamp), 0);

    for (int claim = 0; claim < 3; ++claim) {
        EXPECT_TRUE(HasDot("TaskDay"));
        game->Tap("TaskPeriodicWin/list_periodic/1/btn_task");
        Wait(0.7);
    }
    EXPECT_FALSE(HasDot("TaskDay"));
    EXPECT_EQ(Held(DailyPoints), 45);
    EXPECT_EQ(RoadDriver::TextOf("PeriodicTask", "ActMain/comp_periodicTask/text_activity"), "45");
    const int last = int(Tasks().TasksOf(DailyTask).size()) - 1;
    EXPECT_EQ((std::vector{rowAt(last - 2), rowAt(last - 1), rowAt(last)}),
              (std::vector<std::optional<int>>{LogIn, TwoBattles, FourBattles}));

    for (int tap = 0; tap < 2; ++tap) game->Tap("TaskPeriodicWin/box2");
    EXPECT_EQ(Tasks().GetBoxStates(DailyTask), (std::vector{Opened, Opened, Deficiency, Deficiency, Deficiency}));
    EXPECT_EQ(Held(Stamp), 40);

    Pass(Day);
    Wait(1);
    EXPECT_EQ(rowAt(1), LogIn) << "the open window shows the new day";
    EXPECT_EQ(RoadDriver::TextOf("PeriodicTask", "ActMain/comp_periodicTask/text_activity"), "0");
    EXPECT_TRUE(HasDot("TaskDay"));
    game->Tap("TaskPeriodicWin/list_periodic/2/btn_task");
    Wait(0.2);
    EXPECT_FALSE(IsOpen("PeriodicTask")) << "Go leads to the battle";
}

TEST_F(DailyTasks, ATapThatComesTooEarlyDoesNotDelayTheNext) {
    StartAsSailor();
    Complete(DailyTask, TwoBattles);
    ShowWindow<PeriodicTaskPresenter>();
    Wait(0.1);
    game->Tap("TaskPeriodicWin/list_periodic/2/btn_task");
    EXPECT_EQ(Held(DailyPoints), 0) << "the window is still opening";
    Wait(0.3);
    game->Tap("TaskPeriodicWin/list_periodic/2/btn_task");
    EXPECT_GT(Held(DailyPoints), 0);
    Wait(1);

    const std::string logIn = "TaskPeriodicWin/list_periodic/1/btn_task";
    const engine::Vector2 place = engine::UiRoot::Get().FindTapPlace(logIn).value();
    TimeManager::SetSeconds(TimeManager::GetCurSeconds() + Day);
    game->WaitUntil([] { return Held(DailyPoints) == 0; }, "the new day");
    game->Tap(place.x, place.y);
    Wait(0.5);
    EXPECT_EQ(Held(DailyPoints), 0) << "yesterday's rows are leaving";
    game->Tap(logIn);
    EXPECT_GT(Held(DailyPoints), 0);
}

TEST_F(DailyTasks, TheTaskOfAllTasksFollowsWhatIsUnlocked) {
    Start();
    EXPECT_FALSE(Tasks().GetPeriodicTaskBtnState()) << "a task is due, but the feature is locked";
    Reach(1);
    for (const int item : {100127, 100310}) Give(item, 100);   // charts to study, and chips to raise a hero
    Tasks().TaskBtnClick(DailyTask, LogIn);
    Complete(DailyTask, Merges);
    const std::vector<int> order = IdsOf(Tasks().GetPeriodicTaskData(DailyTask));
    EXPECT_EQ(std::vector(order.begin(), order.begin() + 3), (std::vector<int>{AllDaily, Merges, TwoBattles}));
    EXPECT_EQ(std::vector(order.end() - 2, order.end()), (std::vector<int>{Research, LogIn}));

    ShowWindow<PeriodicTaskPresenter>();
    Tasks().TaskBtnClick(DailyTask, Research);
    Wait(0.2);
    EXPECT_TRUE(IsOpen("PeriodicTask") && !IsOpen("Technology"));

    for (const int id : order)
        if (id != AllDaily && id != Research) {
            EXPECT_EQ(Stored(DailyTask, AllDaily).IsCompleted, Stored(DailyTask, order.end()[-3]).IsCompleted);
            Complete(DailyTask, id);
        }
    EXPECT_EQ(Stored(DailyTask, AllDaily).IsCompleted, 1);
    Reach(120);
    EXPECT_EQ(Stored(DailyTask, AllDaily).IsCompleted, 0);
    Complete(DailyTask, Research);

    Player().DiamondMonthCardDeadline = MonthCardTool::ForeverDeadline;
    const int diamonds = Held(Diamond);
    EXPECT_TRUE(Tasks().TaskBtnClick(DailyTask, AllDaily));
    EXPECT_EQ(std::pair(Held(GoldKey), Held(Diamond)), std::pair(1, diamonds));
    Player().DiamondMonthCardDeadline = 0;
    EXPECT_EQ(TaskTool::GetTaskReward(DailyTask, AllDaily).Keys()[0], Diamond) << "the row is unchanged";
}

TEST_F(DailyTasks, EachKindStartsFromItsCounterAndNamesItsNumbers) {
    Start();
    IntradayData& morning = GetData<IntradayData>();
    Player().CompleteTimes = 9;
    morning.CompleteTimes = 7;
    Player().OpenTreasureBoxTimes = {{107, 3}, {108, 10}, {109, 100}};
    morning.OpenTreasureBoxTimes = {{108, 4}};
    Player().FruitComposeTimes = {{4, 2}, {5, 1}};
    const int today = TimeManager::GetCurDay();
    Player().DailyRechage = {{today - 1, 900}, {today, 599}};

    using enum TaskType;
    using enum TaskInitType;
    const struct {
        TaskType Kind;
        std::vector<int> Params;
        TaskInitType Rule;
        int Progress, Target;
        std::vector<std::string> Title;
    } cases[] = {{Challenge, {5}, AllTime, 9, 5, {"5"}},
                 {Challenge, {5}, Intraday, 2, 5, {"5"}},
                 {Challenge, {5}, TaskInitType::Start, 0, 5, {"5"}},
                 {Login, {3}, TaskInitType::Start, 1, 3, {"3"}},
                 {OpenTreasureBox, {20, 201}, AllTime, 13, 20, {"20", "iron or golden boxes"}},
                 {OpenTreasureBox, {20, 201}, Intraday, 9, 20, {"20", "iron or golden boxes"}},
                 {OpenTreasureBox, {20, 0}, Intraday, 109, 20, {"20", "hero boxes"}},
                 {FruitCompose, {3, 4}, AllTime, 2, 3, {"3", "Epic"}},
                 {HeroUpgrade, {2, 6}, Intraday, 1, 6, {"Sea monsters", "6"}},
                 {PastWars, {3, 2}, AllTime, 0, 1, {"3", "2"}},
                 {Recharge, {499}, AllTime, 0, 499, {"4.99"}},
                 {CumulativeRechargeDays, {600, 3}, Intraday, 0, 3, {"$6", "3"}},
                 {CumulativeRechargeDays, {0, 3}, AllTime, 1, 3, {"any amount", "3"}},
                 {TaskType(99), {5}, AllTime, 0, 1, {}}};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const TaskCfg row{1, "", int(each.Kind), std::span(each.Params), int(each.Rule)};
        EXPECT_EQ(TaskTool::GetInitialProgress(row), each.Progress);
        EXPECT_EQ(TaskTool::GetTaskMaxProgress(row), each.Target);
        EXPECT_EQ(TaskTool::GetTitleParams(row), each.Title);
    }
    EXPECT_EQ(TaskTool::GetTaskItemByData({.TaskID = FourBattles, .Progress = 2}, DailyTask, true).Title,
              "[color=#264C7B]Finish 4 battles([color=#FE1612]2/4[/color])");
}

// The game has no rows of these kinds, so their events are sent by hand.
TEST_F(DailyTasks, WeeklyTasksOfDormantKindsFollowTheirEvents) {
    constexpr int allWeekly = 9007;
    StartAsSailor();
    const TestTables tables{
        {"Task",
         *engine::ReadFile("content/tables/Task.csv") +
             "9001^Task_10008^3^5^2\n9002^Task_10008^4^6;2^2\n9003^Task_10008^25^2^2\n9004^Task_10008^32^3;2^2\n"
             "9005^Task_10008^43^5;4^2\n9006^Task_10008^44^5;0^2\n9007^Task_10037^37^2^2\n"},
        {"TaskDailyWeekly", *engine::ReadFile("content/tables/TaskDailyWeekly.csv") +
                                "91^2^9001^100006;1\n92^2^9002^100006;1\n93^2^9003^100006;1\n94^2^9004^100006;1\n"
                                "95^2^9005^100006;1\n96^2^9006^100006;1\n97^2^9007^100006;7\n"},
        {"TaskComplex", "ID^TaskType\n\n1^1\n2^2\n3^2\n"}};
    EXPECT_EQ(TaskManager::GetTaskComplexCfg(2)->ID, 2);
    EXPECT_FALSE(TaskManager::GetTaskComplexCfg(3));
    Tasks().ResetPeriodicTask(false, true);
    const auto progress = [] {
        std::vector<int> all;
        for (const NewTaskStruct& task : Tasks().TasksOf(WeeklyTask).Values()) all.push_back(task.Progress);
        return all;
    };
    engine::IntBus& events = ZaveDedi::EventMgr();
    events.Send(EventConfig::OnTaskLevelFinish, {.LevelID = 6, .Layer = 2});
    events.Send(EventConfig::OnPastWarsWin, {.Chpater = 3, .Level = 1});
    events.Send(EventConfig::OnDailyChallenge);
    events.Send(EventConfig::OnFruitCompose, {{{160113, 5}, {160114, 1}, {160115, 2}}});   // qualities 3, 4 and 5
    events.Send(EventConfig::OnHeroCompose, {{{501001, 2}}});
    EXPECT_EQ(progress(), (std::vector{0, 0, 1, 0, 3, 2, 0}));

    Tasks().RemoveEvents();
    events.Send(EventConfig::OnDailyChallenge);
    Tasks().InitEvents();
    events.Send(EventConfig::OnTaskLevelFinish, {.LevelID = 6, .Layer = 3});
    events.Send(EventConfig::OnPastWarsWin, {.Chpater = 3, .Level = 2});
    EXPECT_EQ(progress(), (std::vector{0, 1, 1, 1, 3, 2, 2}));

    // Three of the kinds are locked, so three tasks are all.
    events.Send(EventConfig::OnTaskLevelFinish, {.LevelID = 5, .IsWin = 1});
    EXPECT_TRUE(Tasks().TaskBtnClick(WeeklyTask, allWeekly));
    Tasks().ResetPeriodicTask(true, false);
    EXPECT_EQ(Held(WeeklyPoints), 7);
    Tasks().ResetPeriodicTask(true, true);
    EXPECT_EQ(Held(WeeklyPoints), 0);
    EXPECT_EQ(progress(), std::vector(7, 0));
}

TEST_F(DailyTasks, ABlockFromOtherTablesIsBroughtUpToDate) {
    StartAsSailor();
    Tasks().TaskBtnClick(DailyTask, LogIn);
    Tasks().MainTaskData().DailyTasks.Edit().Remove(Kills);
    Tasks().MainTaskData().SevenDayTasks.Edit().Remove(FirstKills);
    Tasks().MainTaskData().SevenDayTasks.Edit().Add(77, {.TaskID = 77});
    Start();
    EXPECT_TRUE(Tasks().TasksOf(DailyTask).Has(Kills));
    EXPECT_EQ(Held(DailyPoints), 10) << "a new task resets nothing";
    EXPECT_TRUE(Tasks().TasksOf(SevenDayTask).Has(FirstKills));
    EXPECT_FALSE(Tasks().TasksOf(SevenDayTask).Has(77));

    Tasks().MainTaskData().DailyTasks.Edit().Add(77, {.TaskID = 77});
    Tasks().MainTaskData().DailyTasks.Edit()[LogIn].TaskID = 77;   // damaged
    Tasks().MainTaskData().DailyTasks.Edit()[Kills].IsCompleted = 2147483647;
    Start();
    EXPECT_FALSE(Tasks().TasksOf(DailyTask).Has(77));
    EXPECT_EQ(std::pair(Stored(DailyTask, LogIn).TaskID, Stored(DailyTask, LogIn).IsReceive), std::pair(int(LogIn), 1));
    EXPECT_EQ(Held(DailyPoints), 10);
}

// One start has other tables, such as after a failed download.
TEST_F(DailyTasks, ATaskThatTheTablesLackForOneStartIsPaidOnce) {
    const auto startWith = [&](const std::string& oldRow, const std::string& newRow) {
        std::map<std::string, std::string> tables;
        for (const char* name : {"Task", "TaskDailyWeekly", "TaskSevenDay"})
            tables[name] = std::regex_replace(TableText(name), std::regex(oldRow), newRow);
        game.reset();
        game.emplace(device.Path());
        ServeTables(*game, device.Path(), tables);
        game->EnterCity();
        Wait(0.3);
    };
    const auto claim = [] {
        for (const int task : {LogIn, TwoBattles, AllDaily}) Tasks().TaskBtnClick(DailyTask, task);
        Tasks().TaskBtnClick(SevenDayTask, FirstLogIn);
        Tasks().GetPeriodicReward(DailyTask, {}, 0, {}, {});
        return std::vector{Held(DailyPoints), Held(WeekPoints), Held(Gold), Held(Diamond)};
    };
    StartAsSailor();
    Complete(DailyTask, TwoBattles);
    Tasks().RefreshTaskProgress(DailyTask, FourBattles, 3);
    const std::vector<int> held = claim();
    EXPECT_EQ(held[0], 25);

    startWith("\n([0-9]+\\^1\\^1001|3011)\\^.*", "");   // one lost its place in the list, the other its own row
    EXPECT_FALSE(Tasks().TasksOf(DailyTask).Has(LogIn) || Tasks().TasksOf(SevenDayTask).Has(FirstLogIn));
    EXPECT_EQ(claim(), held);
    EXPECT_EQ(Stored(DailyTask, AllDaily).Progress, 1);

    startWith("1003(.*)\\^4\\^3", "1003$1^3^3");   // three battles instead of four
    EXPECT_EQ(claim(), held);
    EXPECT_EQ(Stored(DailyTask, FourBattles).IsCompleted, 1);
    EXPECT_EQ(Stored(DailyTask, AllDaily).Progress, 3);
}

TEST_F(DailyTasks, EverythingTurnsOverOnceADayForEightDaysWithOneMissed) {
    StartAsSailor();
    Give(WeeklyPoints, 5);
    int daysPlayed = 0;
    for (int day = 1; day <= 8; ++day) {
        SCOPED_TRACE(day);
        if (day > 1) Pass(day == 4 ? 2 * Day : Day);
        if (day == 4) ++day;
        ++daysPlayed;
        EXPECT_EQ(Held(DailyPoints), 0);
        EXPECT_EQ(Stored(DailyTask, AllDaily).Progress, 1);
        EXPECT_TRUE(HasDot("TaskDay") && HasDot("CheckIn7"));
        const int stamps = Held(Stamp);
        for (const bool isFirstTry : {true, false}) {
            Complete(DailyTask, Kills);
            for (const int id : {LogIn, Kills}) EXPECT_EQ(Tasks().TaskBtnClick(DailyTask, id), isFirstTry);
            EXPECT_EQ(Tasks().GetPeriodicReward(DailyTask, {}, 0, {}, {}), isFirstTry);
            EXPECT_FALSE(Tasks().GetPeriodicReward(DailyTask, {}, 1, {}, {}));
            EXPECT_EQ(CheckInStrip::Claim(), isFirstTry ? std::optional<size_t>(daysPlayed - 1) : std::nullopt);
            Pass(60);
        }
        EXPECT_EQ(Held(Stamp), stamps + 20);
        EXPECT_FALSE(HasDot("TaskDay") || HasDot("CheckIn7"));
        EXPECT_EQ(GetWindow<CityPresenter>()->GetBtnByName("Task7Day") != nullptr, day <= 7);
    }
    EXPECT_EQ(Held(WeeklyPoints), 0) << "a Monday has passed";
    ZaveDedi::EventMgr().Send(EventConfig::OnKillMonster, {5});
    EXPECT_EQ(Stored(SevenDayTask, WeekKills).Progress, 0) << "the first week is over";
    Pass(Day);
    EXPECT_EQ(CheckInStrip::GetItems()[0].Rewards[0].Number, 1000) << "the second strip has its own rewards";
}

TEST_F(DailyTasks, AKillInTheMiddleOfAClaimNeitherLosesNorDoublesIt) {
    const auto claimAll = [this] {
        Tasks().TaskBtnClick(DailyTask, FourBattles);
        Tasks().GetPeriodicReward(DailyTask, {}, 0, {}, {});
        Tasks().TaskBtnClick(SevenDayTask, FirstLogIn);
        auto& checkIn = ShowWindow<CheckInPresenter>();
        Wait(0.1);
        checkIn.OnClickCheckIn();
    };
    StartAsSailor();
    Complete(DailyTask, FourBattles);
    const int gold = Held(Gold);
    game.reset();
    // Inside the grant of each claim, and at last while the check-in's reward is still on the screen.
    for (const int fatalItem : {int(DailyPoints), int(Stamp), int(WeekPoints), 0})
        ChildProcess([&] {
            Start();
            const auto trap = ZaveDedi::EventMgr().Add(EventConfig::OnTaskGetItem, [&](const OnTaskItemsChanged& gain) {
                if (gain.resList[0].Id == fatalItem) DieAfterWrites();
            });
            claimAll();
            Wait(1.5);
            DieAfterWrites();
            return 0;
        }).Wait();
    Start();
    EXPECT_FALSE(CheckInStrip::CanCheckIn()) << "the last run has saved its claims";
    claimAll();
    EXPECT_EQ((std::vector{Held(DailyPoints), Held(Stamp), Held(WeekPoints), Held(Gold)}),
              (std::vector{20, 20, 20, gold + 300 + 600}));
}

TEST_F(FirstWeek, BeginsAlsoWhenItsFeatureOpensAtStartUp) {
    Start();
    Player().MaxCupNum = 30;
    Start();
    EXPECT_EQ(Stored(SevenDayTask, FirstLogIn).IsCompleted, 1);
    EXPECT_TRUE(HasDot("Task7Day"));
}

TEST_F(FirstWeek, ListsWhatIsUnclaimedUntilItIsCleared) {
    Start();
    Player().MaxCupNum = 30;
    Start();
    const auto isOpen = [&](int id) { return std::ranges::count(Tasks().GetSevenTaskUncompleted(), id) == 1; };
    EXPECT_TRUE(isOpen(FirstLogIn));
    ASSERT_TRUE(Tasks().TaskBtnClick(SevenDayTask, FirstLogIn));
    EXPECT_TRUE(!isOpen(FirstLogIn) && isOpen(FirstKills));

    Tasks().ClearSevenTask();
    EXPECT_TRUE(Tasks().GetSevenTaskUncompleted().empty() && Tasks().TasksOf(SevenDayWelfare).empty());

    Tasks().MainTaskData().CarnivalTasks.Edit().Add(1, {.TaskID = 1});
    Tasks().ClearCarnivalTask();
    EXPECT_TRUE(Tasks().TasksOf(Carnival).empty());
}

TEST_F(FirstWeek, TheRedDotsLeadThroughTasksGiftsAndBoxes) {
    StartAsSailor();
    const int diamonds = Held(Diamond);
    TapEntry("Task7Day");
    game->Tap("SevenDayTaskWin/list_btn/2");
    game->Tap("SevenDayTaskWin/list_task/0/btn_task");
    Wait(0.7);
    EXPECT_EQ(std::pair(Held(WeekPoints), Held(Diamond)), std::pair(20, diamonds + 20)) << "day 3 is still locked";
    EXPECT_EQ(screen::Find("SevenDayTask/list_task/0/text_progress")->Title(), "[color=#FE1612]0[/color]/3");
    game->Tap("SevenDayTaskWin/btn_close");
    Wait(0.2);

    EXPECT_TRUE(HasDot("Task7Day")) << "the gift is free";
    TapEntry("Task7Day");
    for (int tap = 0; tap < 2; ++tap) {
        game->Tap("SevenDayTaskWin/btn_gift");
        HideWindow<SevenDayTaskPresenter>();
        CloseAll();
        ShowWindow<SevenDayTaskPresenter>();
        Wait(0.4);
        game->Tap("SevenDayTaskWin/btn_mod2");
    }
    EXPECT_EQ(Held(BronzeKey), 2);
    EXPECT_EQ(RoadDriver::TextOf("SevenDayTask", "action/btn_gift"), "Sold out");
    EXPECT_FALSE(HasDot("Task7Day"));

    for (const int id : {3012, 3013, 3014}) {
        Complete(SevenDayTask, id);
        EXPECT_TRUE(HasDot("Task7Day"));
        Tasks().TaskBtnClick(SevenDayTask, id);
        EXPECT_EQ(HasDot("Task7Day"), Held(WeekPoints) >= 80);
    }
    game->Tap("SevenDayTaskWin/box1");
    EXPECT_EQ(Tasks().GetBoxStates(SevenDayTask)[0], Opened);
    EXPECT_FALSE(HasDot("Task7Day"));

    // The second day begins 24 hours after the registration, not at midnight.
    Pass(Day - int(PlayerManager::Ins().GetSevenTime()) - 2);
    EXPECT_FALSE(HasDot("Task7Day"));
    Wait(2.5);
    EXPECT_TRUE(HasDot("Task7Day"));
    Tasks().TaskBtnClick(SevenDayTask, SecondLogIn);
    EXPECT_TRUE(HasDot("Task7Day")) << "the gift is new";
    game->Tap("SevenDayTaskWin/list_btn/1");
    EXPECT_FALSE(HasDot("Task7Day"));
}

TEST_F(FirstWeek, GiftsCostMoneyAVideoOrItemsUntilTheyExpire) {
    StartAsSailor();
    ISSDK::Behaviour() = ISSDK::Mood::Reward;
    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::Succeed;
    Pass(6 * Day);
    const auto tapGift = [this](int day) {
        CloseAll();
        auto& window = ShowWindow<SevenDayTaskPresenter>();
        Wait(0.4);
        window.ClickSwitchBtn(day, SevenDayTab::Gift);
        game->Tap("SevenDayTaskWin/btn_gift");
        Wait(0.3);
    };
    Give(Diamond, 249 - Held(Diamond));
    tapGift(7);
    EXPECT_TRUE(IsOpen("ResLackPop"));
    tapGift(2);
    EXPECT_EQ(Held(Diamond), 249) << "it has expired";
    tapGift(6);
    EXPECT_EQ(Held(Diamond), 249 + 950);
    EXPECT_EQ(Stored(SevenDayTask, FirstPurchase).IsCompleted, 1);
    tapGift(7);
    EXPECT_EQ(std::pair(Held(Diamond), Held(GoldKey)), std::pair(949, 1));
    tapGift(5);
    game->Tap("ADWin/btn_submit");
    Wait(0.3);
    EXPECT_EQ(Held(PatrolPass), 3);

    for (const char* ext : {"803", "803;601"}) {
        ExpectLog("参数错误");
        EXPECT_FALSE(SevenDayGift::Delivery({803, ext})) << ext;
    }
}

TEST_F(FirstWeek, ANewGiftForItemsHasItsRedDotInTheCityAndInTheWindow) {
    StartAsSailor();
    Pass(6 * Day);
    for (int boughtGift = 701; boughtGift <= 706; ++boughtGift) PlayerManager::Ins().UpdateGiftTimes(boughtGift, 2);
    Give(Diamond, 250);
    for (const int task : Tasks().GetSevenTaskUncompleted()) Tasks().TaskBtnClick(SevenDayTask, task);
    CloseAll();
    CityEntries::Refresh("Task7Day");
    EXPECT_TRUE(HasDot("Task7Day"));
    TapEntry("Task7Day");
    EXPECT_EQ(RoadDriver::TextOf("SevenDayTask", "action/btn_gift"), "250") << "it opens where the red dot is";
    EXPECT_FALSE(HasDot("Task7Day"));
    EXPECT_FALSE(SevenDayGift::HasRedDot(7));
}

TEST_F(FirstWeek, ABagWithChanceIsRolledOnceAndPaidInFull) {
    constexpr int FiveChipsOfAnyHero = 31201;
    StartAsSailor();
    const_cast<TaskSevenDayCfg*>(TaskTool::GetSevenTaskCfg(FirstLogIn))->TaskDrop = FiveChipsOfAnyHero;
    std::vector<int> gains;
    const auto listening = ZaveDedi::EventMgr().Add(
        EventConfig::OnTaskGetItem, [&](const OnTaskItemsChanged& gain) { gains.push_back(gain.resList[0].Num); });
    for (int claim = 0; claim < 8; ++claim) {
        Tasks().MainTaskData().SevenDayTasks.Edit()[FirstLogIn].IsReceive = 0;
        Tasks().TaskBtnClick(SevenDayTask, FirstLogIn, {{540, 900}});
    }
    EXPECT_EQ(gains, std::vector(8, 5));
}

TEST_F(FirstWeek, ABoxReportsTheRewardsThatItHasGranted) {
    constexpr int FiveChipsOfAnyHero = 31201;
    StartAsSailor();
    for (const TaskStageRewardCfg& row : AllRows<TaskStageRewardCfg>())
        if (row.TaskType == int(SevenDayTask))
            const_cast<TaskStageRewardCfg&>(row).TaskActivityDrop = FiveChipsOfAnyHero;
    EXPECT_FALSE(Tasks().GetSevenDayReward({}, 0, {}, {}));
    Give(WeekPoints, 1000);
    RewardMap gains, reported;
    const auto listening = ZaveDedi::EventMgr().Add(EventConfig::OnTaskGetItem, [&](const OnTaskItemsChanged& gain) {
        gains[gain.resList[0].Id] += gain.resList[0].Num;
    });
    for (int box = 0; box < int(Tasks().GetBoxStates(SevenDayTask).size()); ++box) {
        const std::optional<RewardMap> rewards = Tasks().GetSevenDayReward({}, box, {}, {});
        ASSERT_TRUE(rewards);
        for (const auto& [id, count] : *rewards) reported[id] += count;
    }
    EXPECT_EQ(reported, gains);
}

TEST_F(FirstWeek, EachBoxHasAnEqualShareOfTheBar) {
    Start();
    for (const auto& [points, share] : {std::pair{0, 0.f}, {40, 0.1f}, {80, 0.2f}, {340, 0.7f}, {520, 1.f}, {700, 1.f}})
        EXPECT_FLOAT_EQ(PointBar::GetBoxProgress(SevenDayTask, points), share) << points;
}

TEST_F(CheckInWindow, GreetsThePlayerAndHoldsTheQueueUntilItsRewardWasSeen) {
    StartAsSailor();
    Start();
    ASSERT_TRUE(game->WaitFor<CheckInPresenter>());
    const int gold = Held(Gold);
    Wait(0.4);
    game->Tap(20, 100);   // beside the window
    Wait(1);
    EXPECT_EQ(Held(Gold), gold + 600);
    EXPECT_TRUE(IsOpen("RewardPop") && FuncPushManager::Ins().IsRunning());
    game->Tap(540, 1850);
    Wait(0.5);
    EXPECT_FALSE(FuncPushManager::Ins().IsRunning());

    TapEntry("CheckIn7");
    game->Tap("CheckInWin/btn_submit");
    EXPECT_EQ(Held(Gold), gold + 600);
    Pass(Day);
    game->Tap("CheckInWin/list_checkin/1");
    EXPECT_EQ(Held(SilverKey), 1) << "the window was open over midnight";
    CloseAll();

    for (int day = 3; day <= 6; ++day) {
        Pass(Day);
        CheckInStrip::Claim();
    }
    Pass(Day);
    TapEntry("CheckIn7");
    game->Tap("CheckInWin/label_last_checkin/list_reward/0");
    EXPECT_EQ(std::pair(Held(GoldKey), Held(Gold)), std::pair(1, gold + 600 + 1500));
}

TEST_F(CheckInWindow, ACalendarPaysItsFirstDayAndLosesMissedOnes) {
    StartAsSailor();
    const_cast<CheckInComplexCfg&>(GetRow<CheckInComplexCfg>(1)).DayType = 1;
    const int gold = Held(Gold);
    TapEntry("CheckIn7");
    game->Tap("CheckInWin/btn_submit");
    EXPECT_EQ(Held(Gold), gold + 600);
    CloseAll();

    Pass(2 * Day);
    ShowWindow<CheckInNewbiePresenter>();
    Wait(0.4);
    game->Tap("CheckInNewbieWin/day3");
    const engine::Task<> wait = CheckInStrip::WaitFinish();
    EXPECT_FALSE(wait.IsDone());
    Wait(1);
    game->Tap(540, 1850);
    Wait(0.5);
    EXPECT_TRUE(wait.IsDone()) << "the reward was seen";
    EXPECT_EQ(std::pair(Held(SilverKey), Held(PatrolPass)), std::pair(0, 2));
    EXPECT_EQ(CheckInStrip::GetItems()[1].State, CheckInState::NotCheckIn);
}

}   // namespace

TEST_F(DailyTasks, OneThatAsksForAnItemLeadsToTheBackpackUnlessItIsDice) {
    Start();
    for (const int item : {103102, int(SilverKey)}) {
        TaskTool::ItemCostSkip(item);
        EXPECT_EQ(GameDriver::Find<BackpackPresenter>() != nullptr, item == SilverKey);
    }
}

TEST_F(DailyTasks, TheTutorialCanClaimTheMainTask) {
    Start();
    Tasks().MainTaskData().MainTaskRefresh(Kills, {{Kills, {.TaskID = Kills, .IsCompleted = 1}}});
    EXPECT_EQ(Tasks().GetCurMainTask().value().TaskId, Kills);
    int claims = 0;
    const engine::Subscription heard = ZaveDedi::EventMgr().Add(EventConfig::OnTaskDataChanged, [&] { ++claims; });
    CommonTools::CallClassFunc("City", "OnMainTaskCompleteClickGuide");
    EXPECT_EQ(claims, 1);
}
