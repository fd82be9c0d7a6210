/*
 * Checks the rules around a battle by calling them directly, with no window open: the qualities
 * and order of a wave's monsters, the make-up of opponents, and the cups that a result moves.
 * Tests that need table rows build TestTables first, some with small tables of their own so that
 * the expected numbers can be worked out by hand. Those that need stored data also initialise a
 * PlayerStore in a temporary folder.
 */
#include "battle/core/BattleHooks.h"
#include "battle/core/OpponentManager.h"
#include "battle/flow/BattleRecords.h"
#include "battle/flow/WavePlan.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "framework/table/Rows.h"
#include "support/ExpectLog.h"
#include "support/PlayerStore.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HeroCfg.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;
using namespace game::battle;

namespace {

LineUp HeroesOf(std::initializer_list<int> ids) {
    LineUp heroes;
    for (int id : ids) heroes.push_back(std::make_shared<HeroData>(id, 1));
    return heroes;
}

}   // namespace

TEST(WavePlan, StarsGiveTheQualities) {
    // Thresholds are running totals for the qualities 1 to 5. Stars 1 and 3 at two per hero give
    // two monsters of quality 1 and two of quality 3, hence 2, 2, 4, 4, 4. A total below Minimum
    // is filled up with quality 1, so a lone 2-star hero makes 2, 3, 3, 3, 3.
    const struct {
        std::vector<int> Stars;
        int PerHero, Minimum;
        std::vector<int> Thresholds;
    } cases[] = {
        {{}, 1, 3, {3, 3, 3, 3, 3}},
        {{1, 3}, 2, 3, {2, 2, 4, 4, 4}},
        {{5, 5, 5, 5, 5}, 1, 2, {0, 0, 0, 0, 5}},
        {{2}, 1, 3, {2, 3, 3, 3, 3}},
    };
    for (const auto& each : cases)
        EXPECT_EQ(WavePlan::GetHeroQuality(each.Stars, each.PerHero, each.Minimum), each.Thresholds);
}

TEST(WavePlan, KindsTakeTurnsByPriorityWhileTheQualityFalls) {
    TestTables tables{{"Hero", "ID^MonsterCreatePriority^HeroFightStarID\n\n1^0^1\n2^-1^2\n3^3^1\n4^5^2\n5^-2^1\n"},
                      {"HeroFight", "ID^SummonMonsterId\n\n1^11;12;13;14;15\n2^21;22\n"}};
    std::vector<int> order;
    for (const auto& hero : WavePlan::OrderByPriority(HeroesOf({1, 2, 3, 4, 5}))) order.push_back(hero->Cid);
    // Positive priorities come first, highest in front, then zero. Negative ones count from the
    // end: -1 is the very last and -2 stands just before it.
    EXPECT_EQ(order, (std::vector{4, 3, 1, 5, 2}));

    ExpectLog("没有找到heroFightID:2的品质:3");
    std::vector<int> rows;
    for (const SpawnMonsterInfo& monster : WavePlan::GetWaveMonsters(HeroesOf({1, 2}), {2, 2, 4, 4, 4}))
        rows.push_back(monster.MonsterID);
    // Two monsters of quality 3 are due and then two of quality 1, the heroes alternating. Fight
    // row 2 has no third monster, so 22 takes that place and the gap is logged.
    EXPECT_EQ(rows, (std::vector{13, 22, 11, 21}));

    for (int draw = 0; draw < 20; ++draw) EXPECT_EQ(WavePlan::DrawKinds(HeroesOf({1, 2}), 3).size(), 2u);
    EXPECT_TRUE(WavePlan::DrawKinds({}, 2).empty());
}

TEST(OpponentList, EveryRankMakesUpAFullCrew) {
    TestTables tables;
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) {
        const LineUp crew = OpponentManager::RandomHeros(rank.UpRank - 1, 4);
        std::vector<int> camps;
        std::set<int> ids;
        for (const auto& hero : crew) {
            camps.push_back(hero->CampType());
            ids.insert(hero->Cid);
            if (hero->CampType() == HeroCamp::Captain) continue;
            EXPECT_GE(hero->Lv, rank.NeedAvgLevelRange[0]);
            EXPECT_LT(hero->Lv, rank.NeedAvgLevelRange[1] + 1);
        }
        // Asserted, because the checks below index places 4 and 7.
        ASSERT_EQ(camps, (std::vector{1, 1, 1, 1, 2, 2, 2, 2, 3})) << "rank " << rank.ID;
        EXPECT_EQ(ids.size(), crew.size());
        EXPECT_GE(crew[4]->Quality(), crew[7]->Quality());
        EXPECT_EQ(crew[4]->LeaderSkillActive, crew[4]->Quality() == 5);
    }
}

TEST(OpponentList, TheDefaultOpponentReplacesARecordInPlace) {
    TestTables tables;
    TempFolder folder;
    PlayerStore store(folder.Path());
    ASSERT_TRUE(store.store.InitDB());
    Opponent player;
    OpponentManager opponents(player);
    const Opponent& first = opponents.CreateDefaultOpponent();
    const int insID = first.InsID;

    // The address must not change: the first reference stays in use and shows the new crew.
    EXPECT_EQ(&opponents.CreateDefaultOpponent(insID, HeroesOf({501001})), &first);
    EXPECT_EQ(opponents.GetOpponents().size(), 1u);
    EXPECT_EQ(first.DressHeros.size(), 1u);
    EXPECT_TRUE(first.State());
}

TEST(CupSettlement, FollowsTheRankTheOpponentAndTheMonthCard) {
    TestTables tables{{"ArenaRank", "ID^UpRank^WinTrophy^LoseTrophy^IsRankDropped\n\n1^100^20^-20^1\n2^200^25^-20^0\n"},
                      {"Global",
                       "ID^Key^Num\n\n1^R7MaxTrophyChange^25\n2^WinTrophyBonus^5;2000\n"
                       "3^R7DefaultDifficultyPoint^2\n"}};
    TempFolder folder;
    PlayerStore store(folder.Path());
    ASSERT_TRUE(store.store.InitDB());
    using enum EBattleState;
    // An opponent with more cups adds the difference, at most 25: losing at 50 against 80 gives
    // -20 + 25 = 5. Rank 2 cannot be dropped from, so losing at 110 costs 10, and cups stop at
    // zero. The card adds 5 to a win and cancels a Lose, but not an End.
    const struct {
        EBattleState State;
        int Cups, Pending, OpponentCups;
        bool HasCard;
        int Change, CupsAfter;
    } cases[] = {
        {Win, 50, 0, 60, false, 30, 50},    {Lose, 50, 0, 80, false, 5, 50}, {Win, 150, 0, 0, true, 30, 150},
        {Lose, 110, 0, 0, false, -10, 110}, {Lose, 5, 0, 0, false, -5, 5},   {End, 50, 0, 0, true, -20, 50},
        {Lose, 50, 0, 0, true, 0, 50},      {Tie, 50, 0, 90, false, 0, 50},  {Win, 90, 20, 0, false, 25, 110},
    };
    PlayerDB& player = GetData<PlayerDB>();
    for (const auto& each : cases) {
        player.CupNum = each.Cups;
        player.CupAddNum = each.Pending;
        BattleHooks::Ins().TakeExtraCupGrant = [&] { return each.HasCard; };
        BattleHooks::Ins().TakeFailedCupProtection = [&] { return each.HasCard; };
        SCOPED_TRACE(&each - cases);
        EXPECT_EQ(CupSettlement(each.State, each.OpponentCups), each.Change);
        // The change stays pending until the next settlement, which first adds the old one: 90 +
        // 20 = 110 lies in rank 2, so that win brings 25.
        EXPECT_EQ(player.CupAddNum, each.Change);
        EXPECT_EQ(player.CupNum, each.CupsAfter);
    }

    BattleHooks::Ins().IsJoinSeason = [] { return true; };
    BattleHooks::Ins().CurrentSeasonId = [] { return std::nullopt; };
    EXPECT_EQ(CupSettlement(Win, 0), 0);
}
