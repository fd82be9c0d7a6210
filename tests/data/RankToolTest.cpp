#include "data/player/RankTool.h"

#include "support/TestTables.h"
#include "tables/ArenaRankCfg.h"
#include "tables/AutoChessRankCfg.h"

#include <gtest/gtest.h>

using namespace game;

TEST(RankTool, ABoundBelongsToTheNextRank) {
    const TestTables tables{{"ArenaRank", "ID^Rank^UpRank\nint^int[]^int\n1^0;1^100\n2^1;1^300\n3^2;1^600\n"},
                            {"AutoChessRank", "ID^Rank\nint^int\n1^50\n2^80\n"}};
    const struct {
        int Cups, Rank, Below;
    } cases[] = {{-5, 1, 0}, {99, 1, 0}, {100, 2, 1}, {299, 2, 1}, {300, 3, 2}, {600, 3, 3}, {9999, 3, 3}};
    for (const auto& test : cases) {
        const ArenaRankCfg* below = RankTool::CalLastRankLevel(test.Cups);
        EXPECT_EQ(RankTool::GetMainRank(test.Cups)->ID, test.Rank) << test.Cups;
        EXPECT_EQ(below ? below->ID : 0, test.Below) << test.Cups;
    }
    EXPECT_EQ(RankTool::GetAutoChessRank(50)->ID, 2);
}
