// What the rows of heroes, chests and technologies must keep to.
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/progress/chest/ChestRoll.h"
#include "features/progress/tech/TechLadder.h"
#include "features/task/TaskDefine.h"
#include "framework/table/Rows.h"
#include "support/GameDriver.h"
#include "tables/ArenaRankRewardCfg.h"
#include "tables/ArenaSeasonPassCfg.h"
#include "tables/AutoChessRewardCfg.h"
#include "tables/CheckInDayCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "tables/SeasonPassCfg.h"
#include "tables/SystemUnlockCfg.h"
#include "tables/TaskCfg.h"
#include "tables/TaskDailyWeeklyCfg.h"
#include "tables/TaskSevenDayCfg.h"
#include "tables/TaskStageRewardCfg.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/rewards/DropBag.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;

namespace {

// The ids of all that some rewards may give.
struct Gains : std::set<int> {
    void AddBag(int bagId) {
        DropBag::Of(bagId).ForEachPossible([this](int id, int) { insert(id); });
    }
    void Add(CfgArray<CfgArray<int>> rewards) {
        for (const auto& reward : rewards) insert(reward[0]);
    }
};

int TrophiesThatOpen(std::string_view feature) {
    for (const SystemUnlockCfg& row : AllRows<SystemUnlockCfg>())
        if (row.SystemUnlock == feature) return row.Pram1;
    throw std::invalid_argument("no such feature");
}

}   // namespace

TEST(ProgressTables, EveryHeroComesFromBattleChestsOrTheRankRoad) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().CupNum = 5000;
    Gains gains;
    for (const ArenaRankRewardCfg& rank : AllRows<ArenaRankRewardCfg>()) gains.Add(rank.RankReward);
    constexpr int topRanksChest = 1001012;
    for (int roll = 0; roll < 200; ++roll)
        for (const auto& [chip, count] : RollChest(GetRow<RankBoxCfg>(topRanksChest))) gains.insert(chip);
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        EXPECT_TRUE(HeroSystemManager::Ins().FindHeroDataByCid(hero.ID) || gains.contains(hero.ChipToHero[0]) ||
                    gains.contains(hero.ItemHeroID))
            << hero.ID;
}

// Such a chest would be lost while the four slots are full.
TEST(ProgressTables, NoTaskMailRankOrPassGivesAChestThatNeedsASlot) {
    GameDriver game;
    game.EnterCity();
    Gains gains;
    for (const auto& row : AllRows<TaskDailyWeeklyCfg>()) gains.insert(row.TaskItem[0]);
    for (const auto& row : AllRows<TaskSevenDayCfg>()) gains.AddBag(row.TaskDrop);
    for (const auto& row : AllRows<TaskStageRewardCfg>()) gains.AddBag(row.TaskActivityDrop);
    for (const auto& row : AllRows<CheckInDayCfg>()) gains.AddBag(row.DayReward);
    for (const auto& row : AllRows<AutoChessRewardCfg>()) gains.AddBag(row.Reward);
    for (const auto& row : AllRows<ArenaRankRewardCfg>())
        for (const auto& rewards : {row.RankReward, row.SeasonReward}) gains.Add(rewards);
    for (const auto& row : AllRows<ArenaSeasonPassCfg>())
        for (const auto& rewards : {row.Free, row.Base}) gains.Add(rewards);
    for (const auto& row : AllRows<SeasonPassCfg>())
        for (const auto& rewards : {row.Free, row.Base, row.Advanced}) gains.Add(rewards);

    // The items that stand for "the chest of your rank" are bags themselves.
    constexpr int randomItem = 100;
    for (const ItemsCfg& item : AllRows<ItemsCfg>())
        if (item.Type == randomItem && gains.contains(item.ID)) gains.AddBag(item.TypePar[0]);
    int chests = 0;
    for (const RankBoxCfg& chest : AllRows<RankBoxCfg>()) {
        if (!gains.contains(chest.ID)) continue;
        EXPECT_EQ(chest.IsOpen, 1) << chest.ID;
        ++chests;
    }
    EXPECT_GT(chests, 0);
}

// The mast has three places in each row, and one beside it.
TEST(ProgressTables, EachLevelHasThreeTechnologiesInTheirSequence) {
    GameDriver game;
    game.EnterCity();
    size_t shown = 0;
    for (const TechSet& row : TechLadder::Build()) {
        std::vector<std::pair<int, int>> places;
        for (const TechItem& item : row.TechItems) places.emplace_back(item.Config->UnlockLevel, item.Config->Sequence);
        EXPECT_EQ(places, (std::vector<std::pair<int, int>>{{row.Lv, 1}, {row.Lv, 2}, {row.Lv, 3}}));
        shown += row.TechItems.size() + row.Special.has_value();
    }
    EXPECT_EQ(shown, AllRows<TechnologyCfg>().size()) << "a special technology has no row, or shares one";
}

// The technologies have no button of their own.
TEST(ProgressTables, ADailyTaskLeadsToTheTechnologiesAndEachOfThemCounts) {
    GameDriver game;
    game.EnterCity();
    int researchTasks = 0;
    for (const auto& row : AllRows<TaskDailyWeeklyCfg>())
        researchTasks += row.TaskType == 1 && GetRow<TaskCfg>(row.TaskID).MissionType == int(TaskType::PowerUpgrade);
    EXPECT_GT(researchTasks, 0);
    EXPECT_EQ(TrophiesThatOpen("Power"), TrophiesThatOpen("TaskDay"));
    for (const TechnologyCfg& tech : AllRows<TechnologyCfg>())
        EXPECT_EQ(tech.ValueType, 1) << tech.ID << " has no effect";
}
