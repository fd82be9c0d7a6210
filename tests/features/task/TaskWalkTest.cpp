// Walks the rows of the task tables with shortcuts. bench_tasks plays the whole first week by taps.

#include "battle/entity/MapSystemBase.h"
#include "battle/flow/MainBattle.h"
#include "data/hero/HeroSystemData.h"
#include "features/hero/detail/HeroUpgrade.h"
#include "features/level/idle/MainLevelPatrolWindow.h"
#include "features/progress/tech/TechLadder.h"
#include "features/shop/ADTool.h"
#include "features/shop/market/ShopWindow.h"
#include "features/task/TaskFixture.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/LocalGameServices.h"
#include "support/ScriptedPlayer.h"
#include "tables/CheckInDayCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/TaskCfg.h"
#include "tables/TaskSevenDayCfg.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <set>

using namespace game;
using enum SubTaskType;
using TaskTool::KindOf;

namespace {

// The helpers perform the deeds that tasks count, and ExpectAllCompleted then reads how the task
// data stands. The ids it visits gather in walked over all calls within one test, so that the test
// can compare them with the whole task table.
class TaskWalk : public TaskFixture {
protected:
    // Merges and kills once, and then loses as quickly as possible.
    void FightABattle() {
        game->SailOut();
        // Held in an optional so that reset() can end the scripted play in mid-battle while the
        // fight itself runs on.
        std::optional<ScriptedPlayer> player(PlayStyle::Careless());
        battle::MainBattle& fight = game->Battle();
        const double end = engine::Clock::UnscaledTime() + 600;
        while (!fight.IsFinished() && engine::Clock::UnscaledTime() < end) {
            // Both counters must have moved before the player goes: losing sooner would leave the
            // merging or the killing undone.
            if (Player().HeroCombineTimes > 0 && Player().KillMonsterNum > 0) player.reset();
            if (!player) {
                // Repeated every half second until the fight is over, so that no hero stays on the
                // board to win it.
                for (auto* cell : fight.GetMapSystem()->GetTileBlocksByCamp(battle::ECamp::Player).GetAllBlock())
                    if (cell->IsFull()) cell->RemoveHero(fight.GetInsID(battle::ECamp::Player));
                if (!fight.IsWaveInProgress(battle::ECamp::Player)) fight.GMEndWave();
            }
            Wait(0.5);
        }
        game->ReadTheReport();
        game->GoHome();
    }

    // The means are handed out before they are spent. ASSERT_TRUE leaves this helper at the first
    // refused training; without it a hero stuck below level 10 would keep the loop running
    // forever.
    void TrainAndResearch() {
        Give(Gold, 500'000);
        for (const ItemsCfg& item : AllRows<ItemsCfg>())
            if (item.Type == 10) Give(item.ID, 1000);
        for (const auto& hero : GetData<HeroSystemData>().ShownHeros())
            while (hero->Lv < 10) ASSERT_TRUE(HeroUpgrade::Train(*hero));
        Player().Lv = 10;
        Give(100127, 100);
        for (const TechnologyCfg& tech : AllRows<TechnologyCfg>()) TechLadder::Buy(tech);
    }

    // What a player can do every day in the city, for money too.
    void SpendADay() {
        // Does each deed through the shop, patrol or ad code, so that the task counters are moved
        // by the game and not by the test. The currencies come first because the purchases below
        // draw on them.
        Give(Diamond, 500);
        Give(Ticket, 10);
        Give(BronzeKey, 2);
        auto& shop = ShowWindow<ShopPresenter>();
        Wait(0.1);
        for (const DailyShopShow& good : ShopPurchases::GetDailyGoods(EDailyShopType::DailyShop))
            ShopPurchases::BuyDailyGood(good.Index);
        CloseAll();
        for (int box = 0; box < 2; ++box) shop.OpenTreasureBox(TreasureBoxType(109), 1);
        shop.ClickResource(ShopManager::GetCfgByType(ShopResType::Diamond).front());
        Wait(0.2);
        CloseAll();
        for (int patrol = 0; patrol < 2; ++patrol) {
            ShowWindow<MainLevelPatrolPresenter>();
            game->Tap("MainLevelPatrol/act/btn_confirm");
            Wait(0.4);
            // An open RewardPop shows that the first tap was taken, so the second is made only
            // without it.
            if (!IsOpen("RewardPop")) game->Tap("MainLevelPatrol/act/btn_confirm");   // it was still opening
            CloseAll();
        }
        ADTool::CheckOrShowAdConfirmDialog("", [] {});
        game->Tap("ADWin/btn_submit");
        Wait(0.3);
    }

    void ExpectAllCompleted(SubTaskType type) {
        // EXPECT lets the loop go on, so one run names every unfinished row. An id is recorded
        // even when its check fails: walked tells which rows were seen, not which were completed.
        for (const auto& [id, task] : Tasks().TasksOf(type)) {
            EXPECT_EQ(task.IsCompleted, 1) << "task " << id << " stands at " << task.Progress;
            walked.insert(id);
        }
    }

    std::set<int> walked;
};

TEST_F(TaskWalk, EveryRowHearsOfItsDeeds) {
    StartAsSailor();
    ISSDK::Behaviour() = ISSDK::Mood::Reward;
    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::Succeed;
    // What is added up starts one short of its target.
    using enum TaskType;
    // These kinds get no head start, so the deeds below have to bring them to their target from
    // where they stand.
    const std::set<TaskType> inFull = {HeroUpgrade, CumulativeHeroLevel, Login, CumulativeRechargeDays, AllPeriodTask};
    for (const SubTaskType type : {DailyTask, SevenDayTask})
        for (const int id : Tasks().TasksOf(type).Keys()) {
            const TaskCfg& row = GetRow<TaskCfg>(id);
            // A task with a target of 50 is set to 49, and a single deed then completes it. With a
            // target of 1 it stays at 0.
            if (!inFull.contains(KindOf(row)))
                Tasks().RefreshTaskProgress(type, id, TaskTool::GetTaskMaxProgress(row) - 1);
        }
    FightABattle();
    TrainAndResearch();
    SpendADay();
    // Checked on the day of the deeds, before the first Pass(Day) below.
    ExpectAllCompleted(DailyTask);
    // Counting starts at 2 because the first day has just been played. The second round of
    // spending puts purchases on two different days, which more deeds on one day couldn't do.
    for (int day = 2; day <= TaskTool::SevenDays; ++day) {
        Pass(Day);
        if (day == 2) SpendADay();
    }
    ExpectAllCompleted(SevenDayTask);
    // A row that belongs to neither of the two lists would pass unnoticed above, but leaves walked
    // smaller than the table.
    EXPECT_EQ(walked.size(), AllRows<TaskCfg>().size());
}

TEST_F(TaskWalk, TheRowsKeepToTheDesign) {
    using enum TaskType;
    StartAsSailor();
    // The last box needs neither money, nor videos, nor anything that runs out.
    const std::set<TaskType> optional = {PowerUpgrade,  HeroUpgradeTimes,       Recharge,
                                         AllPeriodTask, CumulativeRechargeDays, WatchAdvertisement};
    for (const SubTaskType type : {DailyTask, SevenDayTask}) {
        // Counted anew for each type, since daily and seven-day tasks have their own points item
        // and their own boxes.
        int points = 0;
        for (const int id : Tasks().TasksOf(type).Keys()) {
            const RewardMap reward = TaskTool::GetTaskReward(type, id);
            // Only the first entry of the reward is looked at, so every task needs at least one,
            // and points must come first to be counted.
            const auto& [first, count] = *reward.begin();
            const bool paysPoints = first == TaskTool::GetPointsItem(type);
            // A daily task may pay something other than points, a seven-day task may not.
            EXPECT_TRUE(paysPoints || type == DailyTask) << id;
            if (paysPoints && !optional.contains(KindOf(GetRow<TaskCfg>(id)))) points += count;
        }
        // The last box asks for the Activity compared here, so the tasks that aren't optional must
        // reach it by themselves.
        EXPECT_GE(points, TaskTool::GetActivityRewards(type).back().Activity);
    }
    // A multiset keeps duplicates, so the check for exactly one fails on a second Login row as
    // well as on a missing one.
    std::multiset<TaskType> daily;
    for (const int id : TaskTool::GetTaskIDsByType(DailyTask)) daily.insert(KindOf(GetRow<TaskCfg>(id)));
    for (const TaskType kind : {Login, PowerUpgrade, AllPeriodTask}) EXPECT_EQ(daily.count(kind), 1u);
    for (const CheckInDayCfg& day : AllRows<CheckInDayCfg>())
        EXPECT_TRUE(day.DayTime == 7 || RewardTools::GetAllPossibleReward(day.DayReward).size() == 1) << day.ID;
}

}   // namespace
