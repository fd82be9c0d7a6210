// The kinds of task that have no rows in the game, the weekly list, and where each kind's "Go" button leads.

#include "engine/text/Date.h"
#include "features/level/challenge/DailyChallengeManager.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/shop/market/ShopWindow.h"
#include "features/task/PeriodicTaskWindow.h"
#include "features/task/SevenDayTaskWindow.h"
#include "features/task/TaskFixture.h"
#include "framework/event/EventConfig.h"
#include "support/ServedTables.h"
#include "support/daily/Screen.h"
#include "tables/SystemUnlockCfg.h"
#include "tables/TaskCfg.h"
#include "tables/TaskSevenDayCfg.h"
#include "ui_common/city/MainTagWindow.h"

#include <fmt/format.h>

#include <set>

using namespace game;
using enum SubTaskType;
using enum TaskType;

namespace {

constexpr int Rare = 3, Epic = 4, RareHero = 506001, EpicHero = 511001, SunTree = 1;

// The test's own row of a kind.
constexpr int IdOf(TaskType kind) { return 2000 + int(kind); }
constexpr int FruitId(int skillType, int quality) { return 160100 + 10 * skillType + quality; }

// No part of the game sends the events of main levels, past wars or composed heroes.
void EndLevel(OnTaskLevelFinish end) { ZaveDedi::EventMgr().Send(EventConfig::OnTaskLevelFinish, end); }
void WinWar(OnPastWarsWin win) { ZaveDedi::EventMgr().Send(EventConfig::OnPastWarsWin, win); }
void Compose(int hero, int count) {
    ZaveDedi::EventMgr().Send(EventConfig::OnHeroCompose, {.Result = {{hero, count}}});
}

void StartChallenge() {
    DailyChallengeManager::Ins().AddAttempt();
    EXPECT_TRUE(DailyChallengeManager::Ins().Challenge());
}

void Hang(int slot, int quality) {
    DivineTreeManager& trees = DivineTreeManager::Ins();
    trees.AddFruit(FruitId(slot + 1, quality), 1);
    trees.EditTree(SunTree).AttachFruit(*trees.GetFruitByCid(FruitId(slot + 1, quality)), slot);
}

// Three fruits make one of the next quality.
void MixInto(int quality) {
    DivineTreeManager& trees = DivineTreeManager::Ins();
    trees.AddFruit(FruitId(6, quality - 1), 3);
    EXPECT_TRUE(trees.Mix({.Consumed = {{FruitId(6, quality - 1), 3}}, .Result = {{FruitId(6, quality), 1}}}));
}

struct Deed {
    void (*Do)();
    int Progress;   // afterwards; the last deed reaches the target
};

struct Kind {
    TaskType Type;
    const char* Params;
    std::vector<std::string> TitleParams;
    std::vector<Deed> Deeds;
};

const Kind kinds[] = {
    {LevelLayer,
     "1;3",
     {"1", "1", "3"},
     {{[] {
           EndLevel({1, 3, 0});
       },
       0},
      {[] {
           EndLevel({2, 9, 0});
       },
       0},
      {[] {
           EndLevel({1, 4, 0});
       },
       1}}},
    {Level,
     "1",
     {"1", "1"},
     {{[] {
           EndLevel({1, 9, 0});
       },
       0},
      {[] {
           EndLevel({2, 1, 1});
       },
       1}}},
    {DailyChallenge, "2", {"2"}, {{StartChallenge, 1}, {StartChallenge, 2}}},
    {PastWars,
     "2;3",
     {"2", "3"},
     {{[] {
           WinWar({1, 3});
       },
       0},
      {[] {
           WinWar({2, 4});
       },
       0},
      {[] {
           WinWar({2, 3});
       },
       1}}},
    {ActivateTree,
     "1;1",
     {"1", "1"},
     {{[] { Hang(0, Rare); }, 0}, {[] { Hang(1, Rare); }, 0}, {[] { Hang(2, Rare); }, 1}}},
    {FruitAttach, "2;4", {"2", "Epic"}, {{[] { Hang(3, Epic); }, 1}, {[] { Hang(4, Epic + 1); }, 2}}},
    {FruitCompose,
     "2;5",
     {"2", "Legendary"},
     {{[] { MixInto(Epic); }, 0}, {[] { MixInto(Epic + 1); }, 1}, {[] { MixInto(Epic + 1); }, 2}}},
    {HeroCompose,
     "3;4",
     {"3", "Epic"},
     {{[] { Compose(RareHero, 5); }, 0}, {[] { Compose(EpicHero, 2); }, 2}, {[] { Compose(EpicHero, 2); }, 3}}},
    {KillMonster, "5", {"5"}, {{[] { ZaveDedi::EventMgr().Send(EventConfig::OnKillMonster, {7}); }, 5}}}};

// A sailor whose weekly list holds the kinds above, for 100 points each, and a task of all tasks.
class WeeklyTasks : public TaskFixture {
protected:
    void SetUp() override {
        std::string tasks = TableText("Task"), lists = TableText("TaskDailyWeekly");
        const auto add = [&](TaskType kind, std::string_view params) {
            tasks += fmt::format("{}^Task_10037^{}^{}^{}\n", IdOf(kind), int(kind), params, int(TaskInitType::Start));
            lists += fmt::format("{0}^{1}^{0}^{2};100\n", IdOf(kind), int(WeeklyTask), int(WeeklyPoints));
        };
        for (const Kind& kind : kinds) add(kind.Type, kind.Params);
        add(AllPeriodTask, "2");
        game.emplace(device.Path());
        ServeTables(*game, device.Path(), {{"Task", tasks}, {"TaskDailyWeekly", lists}});
        game->EnterCity();
        Reach(120);
    }

    // No player can open these features, so the test changes their rows.
    static void UnlockDormantFeatures() {
        using enum PlayerSystemUnlock;
        for (const auto system : {FightDay, FightPastChallenge, PlayerSystemUnlock::DivineTree})
            const_cast<SystemUnlockCfg*>(SystemUnlockManager::Ins().AllSystemUnlockCfgDict().Get(system))->Type1 = 0;
    }

    static NewTaskStruct Stored(TaskType kind) { return Tasks().TasksOf(WeeklyTask).Get(IdOf(kind)); }

    // Opens the task's page and taps the button of its row.
    void TapTask(SubTaskType type, int id) {
        if (type == SevenDayTask)
            ShowWindow<SevenDayTaskPresenter>();
        else
            ShowWindow<PeriodicTaskPresenter>();
        Wait(0.6);
        if (type == SevenDayTask)
            GetWindow<SevenDayTaskPresenter>()->ClickSwitchBtn(TaskTool::GetSevenTaskCfg(id)->Day, SevenDayTab::Tasks);
        else
            GetWindow<PeriodicTaskPresenter>()->SwitchTag(type);
        std::optional<engine::Vector2> place;
        const auto canTap = [&] {
            const engine::UiObject* button = screen::FindTaskButton(WindowOf(type), id);
            if (button) screen::ScrollTo(*button);
            return button && (place = screen::PlaceOf(*button));
        };
        Wait(0.9);
        if (game->WaitUntil(canTap, "the task's button")) game->Tap(place->x, place->y);
        Wait(0.7);
    }

    static const char* WindowOf(SubTaskType type) { return type == SevenDayTask ? "SevenDayTask" : "PeriodicTask"; }
};

TEST_F(WeeklyTasks, CountEveryKindPayTheirPointsAndBeginAgainOnMonday) {
    UnlockDormantFeatures();
    Give(Ticket, 20);
    const int allDaily = Tasks().GetPeriodicTaskData(DailyTask).front().Progress[0];
    for (int completed = 0; const Kind& kind : kinds) {
        SCOPED_TRACE(int(kind.Type));
        EXPECT_EQ(TaskTool::GetTitleParams(GetRow<TaskCfg>(IdOf(kind.Type))), kind.TitleParams);
        for (const Deed& deed : kind.Deeds) {
            EXPECT_EQ(Stored(kind.Type).IsCompleted, 0);
            deed.Do();
            EXPECT_EQ(Stored(kind.Type).Progress, deed.Progress);
        }
        EXPECT_EQ(Stored(kind.Type).IsCompleted, 1);
        EXPECT_EQ(Stored(AllPeriodTask).Progress, ++completed);
        EXPECT_EQ(Stored(AllPeriodTask).IsCompleted, completed == int(std::size(kinds)));
    }
    EXPECT_EQ(Tasks().GetPeriodicTaskData(DailyTask).front().Progress[0], allDaily);

    for (const TaskType kind : {Level, Level, AllPeriodTask}) TapTask(WeeklyTask, IdOf(kind));
    EXPECT_EQ(std::pair(Held(WeeklyPoints), Held(DailyPoints)), std::pair(200, 0));
    game->Tap("TaskPeriodicWin/box1");
    EXPECT_EQ(std::ranges::count(Tasks().GetBoxStates(WeeklyTask), TaskBoxState::Opened), 2);
    CloseAll();

    Pass(int(engine::NextMonday(TimeManager::GetCurSeconds()) - TimeManager::GetCurSeconds()) - 60);
    EXPECT_EQ(std::pair(Stored(Level).IsReceive, Held(WeeklyPoints)), std::pair(1, 200)) << "it is still Sunday";
    Pass(120);
    for (const auto& [id, task] : Tasks().TasksOf(WeeklyTask)) EXPECT_EQ(task.Progress + task.IsReceive, 0) << id;
    EXPECT_EQ(Held(WeeklyPoints), 0);
    EXPECT_EQ(std::ranges::count(Tasks().GetBoxStates(WeeklyTask), TaskBoxState::Opened), 0);
}

TEST_F(WeeklyTasks, OfALockedFeatureLeadNowhereAndDontCountAmongAllTasks) {
    const auto open =
        std::ranges::count_if(kinds, [](const Kind& kind) { return TaskTool::GetTaskIsUnlock(kind.Type); });
    EXPECT_EQ(TaskTool::GetTaskMaxProgress(GetRow<TaskCfg>(IdOf(AllPeriodTask))), open);
    for (const TaskType kind : {DailyChallenge, PastWars, FruitCompose}) {
        Tasks().TaskBtnClick(WeeklyTask, IdOf(kind));
        Wait(0.2);
        EXPECT_TRUE(ZaveDedi::UIMgr().IsOnlyCityView()) << screen::OpenWindows();
    }
}

using GoButtons = WeeklyTasks;

TEST_F(GoButtons, LeaveTheWindowForThePlaceWhereTheirTaskIsDone) {
    const struct {
        std::vector<TaskType> Kinds;
        EMainBtnTag From;
        std::string Window;
        std::string Section = {};   // its button in the shop, which has been left at the keys
    } targets[] = {{{Level, LevelLayer, Challenge, KillMonster, ConsumeTicket}, EMainBtnTag::Hero, "MainLevel"},
                   {{GetItems, Login, AllPeriodTask, HeroCombine}, EMainBtnTag::Hero, "HeroV2"},   // nowhere
                   {{HeroUpgrade, HeroUpgradeTimes, CumulativeHeroLevel, HeroCompose}, EMainBtnTag::Combat, "HeroV2"},
                   {{PowerUpgrade}, EMainBtnTag::Combat, "Technology"},
                   {{BuyShopGoods, GoldCost, WatchAdvertisement}, EMainBtnTag::Combat, "Shop", "btn_daily"},
                   {{OpenTreasureBox}, EMainBtnTag::Combat, "Shop", "btn_box"},
                   {{Recharge, CumulativeRechargeDays}, EMainBtnTag::Combat, "Shop", "btn_diamond"},
                   {{DiamondCost}, EMainBtnTag::Combat, "Shop"},
                   {{Patrol}, EMainBtnTag::Combat, "AFK"},
                   {{DailyChallenge}, EMainBtnTag::Combat, "DailyChallenge"},
                   {{PastWars}, EMainBtnTag::Combat, "PastWars"},
                   {{ActivateTree, FruitAttach, FruitCompose}, EMainBtnTag::Combat, "DivineTreeDetail"}};
    UnlockDormantFeatures();
    Pass(6 * Day);
    std::set<TaskType> tried;
    for (const SubTaskType type : {DailyTask, SevenDayTask, WeeklyTask})
        for (const NewTaskStruct& task : Tasks().TasksOf(type).Values()) {
            const TaskType kind = TaskTool::KindOf(GetRow<TaskCfg>(task.TaskID));
            if (task.IsCompleted == 1 || !tried.insert(kind).second) continue;
            SCOPED_TRACE(task.TaskID);
            const auto found = std::ranges::find_if(
                targets, [kind](const auto& each) { return std::ranges::count(each.Kinds, kind) > 0; });
            ASSERT_TRUE(found != std::end(targets)) << "the list above lacks kind " << int(kind);
            const auto& target = *found;
            if (!target.Section.empty()) {
                MainTabs::Open("Shop", {int(EShopModule::Key)});
                Wait(0.7);
            }
            GetWindow<MainTagPresenter>()->BottomTagChange(target.From, true);
            TapTask(type, task.TaskID);
            EXPECT_TRUE(IsOpen(target.Window) && !IsOpen(WindowOf(type))) << screen::OpenWindows();
            if (!target.Section.empty() && IsOpen("Shop")) {
                EXPECT_TRUE(screen::IsOnPage(*screen::Find("Shop/com_navigation/" + target.Section), "style", 1));
            }
            CloseAll();
        }
    size_t listed = 0;
    for (const auto& target : targets) listed += target.Kinds.size();
    EXPECT_EQ(tried.size(), listed);
    EXPECT_EQ(listed, engine::ValuesOf<TaskType>().size());
}

}   // namespace
