#include "data/blocks/ArenaData.h"
#include "data/blocks/DailyChallengeData.h"
#include "data/blocks/FuncPushData.h"
#include "data/blocks/LevelData.h"
#include "data/blocks/MainTaskData.h"
#include "data/blocks/PastWarsData.h"
#include "data/blocks/ShopData.h"
#include "data/blocks/TrialTowerData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerHooks.h"
#include "engine/json/Json.h"
#include "support/ExpectLog.h"
#include "support/PlayerStore.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <gtest/gtest.h>

using game::GetData;

namespace {

// The blocks of the features, each with the small rules that it keeps itself.
class FeatureDataTest : public testing::Test {
protected:
    FeatureDataTest() { EXPECT_TRUE(player.store.InitDB()); }

    void StoreOldPushFlags(const char* stored) {
        engine::Json snapshot;
        snapshot["FuncPushData_DB"] = stored;
        EXPECT_TRUE(player.Wait(player.store.SyncToDB(snapshot, game::LocalDataManager::Import::Everything)));
        GetData<game::PlayerDB>().SystemUnlockFlag = {{1, true}, {4, true}};
    }

    TestTables tables{
        {"Global", "ID^Key^Num\nint^string^string[][]\n1^R7DefaultDifficultyPoint^7\n"},
        {"FightDay", "ID^RewardWave^Difficulty\nint^int[]^int\n1^5;10^0\n2^5;10;15^1\n3^5^2\n"},
        {"SystemUnlock", "ID^SystemUnlock\nint^string\n4^Shop\n9^Fund\n12^Mail\n"},
    };
    TempFolder folder;
    PlayerStore player{folder.Path()};
};

}   // namespace

TEST_F(FeatureDataTest, TheNewestTwentyBattlesAreKept) {
    auto& level = GetData<game::LevelData>();
    level.CombatLogs = std::vector<game::CombatLog>(25, {.PlayerCup = 1});
    level.UpdateCombatRecords({.PlayerCup = 2});
    level.UpdateCombatRecords({.PlayerCup = 3});
    ASSERT_EQ(level.CombatLogs->size(), 20u);
    EXPECT_EQ(level.CombatLogs.Get()[0].PlayerCup, 3);
    EXPECT_EQ(level.CombatLogs.Get()[1].PlayerCup, 2);
    EXPECT_EQ(level.CombatLogs.Get()[19].PlayerCup, 1);
}

TEST_F(FeatureDataTest, AStoryIsToldOnceAndPatrolsComeBackEachDay) {
    auto& level = GetData<game::LevelData>();
    EXPECT_FALSE(level.CheckPotatoState("Shop"));
    level.SetPotatoState("Shop");
    EXPECT_TRUE(level.CheckPotatoState("Shop"));

    level.PatrolTimes = 3;
    level.AFKAdTimes = 1;
    level.AFKTimeStamp = 77;
    level.ResetPatrolTimes();
    EXPECT_EQ(level.PatrolTimes + level.AFKAdTimes, 0);
    EXPECT_EQ(level.AFKTimeStamp, 77);
}

TEST_F(FeatureDataTest, RecordsOfOldModesStartOverButKeepTheBestResults) {
    auto& tower = GetData<game::TrialTowerData>();
    tower.MaxLayer = 12;
    tower.SweepTimes = 3;
    tower.SweepAdTimes = 0;
    tower.Skills = {4, 5};
    tower.ResetData();
    EXPECT_EQ(std::tuple(tower.MaxLayer.Get(), tower.SweepTimes.Get(), tower.SweepAdTimes.Get()), std::tuple(12, 0, 1));
    EXPECT_TRUE(tower.Skills->empty());

    auto& arena = GetData<game::ArenaData>();
    arena.ArenaDayChallengeCount = arena.ArenaSeasonChallengeCount = 2;
    arena.ArenaSeasonReceiveBoxs = {1};
    arena.SeasonReset();
    EXPECT_EQ(std::pair(arena.ArenaDayChallengeCount.Get(), arena.ArenaSeasonChallengeCount.Get()), std::pair(2, 0));
    EXPECT_TRUE(arena.ArenaSeasonReceiveBoxs->empty());
}

TEST_F(FeatureDataTest, UnknownTasksAndBoxesAreLoggedAndChangeNothing) {
    auto& tasks = GetData<game::MainTaskData>();
    tasks.MainTaskRefresh(7, {{7, {.TaskID = 7}}, {8, {.TaskID = 8}}});
    tasks.RefreshMainTask(7, {.TaskID = 7, .Progress = 5});
    EXPECT_EQ(tasks.MainTasks->Get(7).Progress, 5);
    tasks.DailyReward = {false, false};
    tasks.RefreshDailyReward(1, true);
    EXPECT_EQ(tasks.DailyReward, (std::vector{false, true}));

    tasks.ResetNeedSave();
    ExpectLog("不包含ID为9的任务");
    tasks.RefreshDailyTask(9, {.TaskID = 9});
    for (const int index : {-1, 2}) {
        ExpectLog("RefreshDailyReward index out of bounds ! ");
        tasks.RefreshDailyReward(index, true);
    }
    EXPECT_FALSE(tasks.CheckNeedSave());
}

TEST_F(FeatureDataTest, ANewDayClosesTheBoxesOfTheChallenge) {
    auto& challenge = GetData<game::DailyChallengeData>();
    challenge.ChallengeTimes = 0;
    challenge.BuyTimes = 2;
    challenge.BoxRewardList = {1, 1, 0};
    challenge.BuffList = {400108};
    challenge.IsChallenged = 1;
    challenge.ResetData();
    EXPECT_EQ(challenge.ChallengeTimes, 2);
    EXPECT_EQ(challenge.BuyTimes, 0);
    EXPECT_EQ(challenge.BoxRewardList, (std::vector{0, 0, 0}));
    EXPECT_EQ(challenge.BuffList, std::vector{400108}) << "its manager rolls new ones";
    EXPECT_EQ(challenge.IsChallenged, 1);
}

TEST_F(FeatureDataTest, StagesOfDifferentWarsAreNotConfused) {
    auto& wars = GetData<game::PastWarsData>();
    wars.ReceiveReward(12, 3);
    EXPECT_TRUE(wars.CheckRewardReveice(12, 3));
    EXPECT_FALSE(wars.CheckRewardReveice(1, 23));
    wars.PassWar(3);
    wars.PassWar(3);
    EXPECT_EQ(wars.GetWarIndex(3), 2);
    EXPECT_EQ(wars.GetWarIndex(4), 0);
}

TEST_F(FeatureDataTest, GoodsAndGiftsOfTheShopAreTwoLists) {
    auto& shop = GetData<game::ShopData>();
    using game::EDailyShopType;
    shop.UpdateAllGoods({{.ShopDayId = 1}, {.ShopDayId = 2}}, EDailyShopType::DailyShop);
    shop.UpdateAllGoods({{.ShopDayId = 3}}, EDailyShopType::DailyGift);
    EXPECT_EQ(shop.UpdateGoods(0, {.ShopDayId = 3, .Purchased = 1}, EDailyShopType::DailyGift)[0].Purchased, 1);
    EXPECT_EQ(shop.DailyShopGoods.Get()[0].Purchased, 0);
    EXPECT_THROW(shop.UpdateGoods(1, {}, EDailyShopType::DailyGift), std::out_of_range);
}

// Old saves noted opened features under their bare names. The player record then follows the rules of today.
TEST_F(FeatureDataTest, OpenedFeaturesOfOldSavesAreWorkedOutAnew) {
    game::PlayerHooks::Ins().MeetsUnlockCondition = [](std::string_view system) { return system != "Fund"; };
    StoreOldPushFlags(R"({"FuncPush":{"Shop":false},"Ver":0})");
    EXPECT_EQ(GetData<game::FuncPushData>().PushFlag->Keys(), std::vector<std::string>{"SystemUnlock_Shop"});
    EXPECT_EQ(GetData<game::PlayerDB>().SystemUnlockFlag->Keys(), (std::vector{4, 12}));
}

TEST_F(FeatureDataTest, SavesWithoutOpenedFeaturesLeaveThePlayerRecordAlone) {
    StoreOldPushFlags(R"({"PushFlag":{},"Ver":0})");
    EXPECT_EQ(GetData<game::FuncPushData>().Ver, 1);
    EXPECT_EQ(GetData<game::PlayerDB>().SystemUnlockFlag->Keys(), (std::vector{1, 4}));
}

TEST_F(FeatureDataTest, AddedGoodsJoinTheListOfTheirType) {
    auto& shop = GetData<game::ShopData>();
    shop.AddGoods({.ShopDayId = 7}, game::EDailyShopType::DailyGift);
    EXPECT_EQ(shop.DailyShopGifts->at(0).ShopDayId, 7);
    EXPECT_TRUE(shop.DailyShopGoods->empty());
}
