#include "ui_common/rewards/DropBag.h"

#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/PerRun.h"
#include "engine/math/Random.h"
#include "support/ExpectLog.h"
#include "support/PlayerStore.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"
#include "ui_common/rewards/RewardHooks.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <memory>

using namespace game;

namespace {

enum { Dependent, Independent };
enum { Plain = 1, Bag = 2, Chip = 4 };

struct Row {
    int Bag, Index, Type, ContentType, Id, Count, Weight, Rank = -1;
};

class DropBagTest : public testing::Test {
protected:
    ~DropBagTest() override { engine::EndRun(); }

    TempFolder folder;
    PlayerStore player{folder.Path()};

    void Fill(const std::vector<Row>& rows) {
        std::string text =
            "ID^DropBagId^BagIndex^RandomType^ContentType^ContentId^ContentNum^ContentWeight^Rank\n"
            "int^int^int^int^int^int^int^int^int\n";
        int id = 0;
        for (const Row& r : rows)
            text += fmt::format("{}^{}^{}^{}^{}^{}^{}^{}^{}\n", ++id, r.Bag, r.Index, r.Type, r.ContentType, r.Id,
                                r.Count, r.Weight, r.Rank);
        _tables = std::make_unique<TestTables>(
            std::initializer_list<std::pair<const std::string, std::string>>{{"Drop", text}});
    }

    std::string Roll(int bag, int times = 1) {
        RewardMap rewards;
        for (int i = 0; i < times; ++i) DropBag::Of(bag).Roll(rewards);
        std::string text;
        for (const auto& [id, count] : rewards) text += fmt::format("{}x{} ", id, count);
        return text;
    }

private:
    std::unique_ptr<TestTables> _tables;
};

}   // namespace

TEST_F(DropBagTest, TheFirstRowTellsHowABagIsRolled) {
    Fill({{1, 5, Independent, Plain, 100001, 10, 10'000},
          {1, 3, Dependent, Plain, 100002, 20, 0},
          {2, 1, Independent, Plain, 100001, 10, 10'000},
          {2, 2, Dependent, Plain, 100002, 20, 10'000},
          {2, 3, Dependent, Plain, 100003, 30, 0}});
    EXPECT_EQ(Roll(1), "100001x10 ");
    EXPECT_EQ(Roll(2, 3), "100001x30 100002x60 ");
}

TEST_F(DropBagTest, ASumStopsAtTheHighestCount) {
    Fill({{1, 1, Independent, Plain, 100001, 2'000'000'000, 10'000}});
    EXPECT_EQ(Roll(1, 2), "100001x2147483647 ");
}

TEST_F(DropBagTest, RanksAndChipsDecideWhatCounts) {
    RewardHooks::Ins().IsChipAvailable = [](int) { return false; };
    Fill({{1, 1, Dependent, Plain, 100001, 1, 100, 2},
          {1, 2, Dependent, Chip, 100005, 1, 100},
          {1, 3, Dependent, Plain, 100002, 1, 0},
          {2, 1, Independent, Plain, 100001, 1, 10'000, 2},
          {2, 2, Independent, Chip, 100005, 1, 10'000}});
    EXPECT_EQ(Roll(1), "100002x1 ");   // nothing counts: the last row
    EXPECT_EQ(Roll(2), "");
    GetData<PlayerDB>().CupNum = 300;
    EXPECT_EQ(Roll(1), "100001x1 ");
    RewardHooks::Ins().IsChipAvailable = [](int id) { return id == 100005; };
    EXPECT_EQ(Roll(2), "100001x1 100005x1 ");
}

TEST_F(DropBagTest, BagsInsideBags) {
    Fill({{1, 1, Independent, Bag, 2, 5, 10'000},
          {1, 2, Independent, Bag, 2, 1, 10'000},
          {2, 1, Independent, Plain, 100001, 3, 10'000},
          {2, 2, Independent, Bag, 1, 1, 10'000}});
    ExpectLog("循环引用: list:[1, 2] current:1");
    EXPECT_EQ(Roll(1), "100001x6 ");
    std::string possible;
    DropBag::Of(1).ForEachPossible([&](int id, int count) { possible += fmt::format("{}x{} ", id, count); });
    EXPECT_EQ(possible, "100001x3 100001x3 ");
    ExpectLog("没有找到bagID为3的掉落配置");
    EXPECT_EQ(Roll(3), "");
}

TEST_F(DropBagTest, RollsMatchTheStatedOdds) {
    Fill({{1, 1, Dependent, Plain, 100001, 1, 70},
          {1, 2, Dependent, Plain, 100002, 1, 25},
          {1, 3, Dependent, Plain, 100003, 1, 5},
          {2, 1, Independent, Plain, 100001, 1, 1'000},
          {2, 2, Independent, Plain, 100002, 1, 9'999}});
    engine::SeedRun(5);
    RewardMap one, each;
    constexpr int rolls = 100'000;
    for (int i = 0; i < rolls; ++i) {
        DropBag::Of(1).Roll(one);
        DropBag::Of(2).Roll(each);
    }
    // Within five standard deviations.
    EXPECT_NEAR(one.Get(100001), 70'000, 725);
    EXPECT_NEAR(one.Get(100002), 25'000, 685);
    EXPECT_NEAR(one.Get(100003), 5'000, 345);
    EXPECT_NEAR(each.Get(100001), 10'000, 475);
    EXPECT_NEAR(each.Get(100002), 99'990, 16);
}
