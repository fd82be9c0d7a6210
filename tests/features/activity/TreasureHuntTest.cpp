#include "data/blocks/ActiveFindTreasureData.h"
#include "data/save/LocalDataManager.h"
#include "features/activity/Festival.h"
#include "features/activity/treasure/ActiveFindTreasureWindow.h"
#include "framework/ui/WindowKit.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "tables/ActiveTemplate02Cfg.h"
#include "tables/ActiveTemplate02_WaveRewardCfg.h"

using namespace game;
using namespace game::ActiveFindTreasureTool;
using namespace std::chrono_literals;
using enum FindTreasureDrawNum;

namespace {

ActiveFindTreasureData& Hunt() { return GetData<ActiveFindTreasureData>(); }
ActiveFindTreasurePresenter& Window() { return *GetWindow<ActiveFindTreasurePresenter>(); }

class TreasureHunt : public Festival {
protected:
    static constexpr int64_t huntDay = ghost + 8 * day;   // it has the top button to itself
    const std::string window = "ActiveFindTreasure_GhostWin/";

    // One layout whose prizes are "ID^row^gold^limit^weight", in so many rows.
    void UseGrid(const std::string& prizes, const std::string& rows = "2^1^2^2\n1^1^1^1\n", const char* price = "1") {
        UseTables({{"ActiveTemplate02", "ID^Consume^GameLoopID^TotalReward\nint^int[][]^int[]^int[][]\n3^104001;" +
                                            std::string(price) + "|104001;10^1^2;75011;0|5;75012;1\n"},
                   {"ActiveTemplate02_Wave", "ID^GameLoopID^WaveID^WaveGroupID\nint^int^int^int\n" + rows},
                   {"ActiveTemplate02_WaveReward",
                    "ID^WaveGroupID^ItemsNum^LimitNum^Probability^ItemsID\nint^int^int^int^int^int\n" + prizes}});
        SetTreasureRewards();
    }

    // What the saved counts say that the player has found of an item since the hunt began.
    static int Found(int item) {
        const CfgArray<int>& layouts = CurActiveTemplateCfg()->GameLoopID;
        int sum = 0;
        for (const auto& prize : AllRows<ActiveTemplate02_WaveRewardCfg>()) {
            if (prize.ItemsID != item) continue;
            sum += Hunt().BlockReward->Get(prize.ID) * prize.ItemsNum;
            for (int loop = 0; loop < Hunt().GameLoop.Get(); ++loop)
                if (prize.WaveGroupID / 10 == layouts[std::min(size_t(loop), layouts.size() - 1)])
                    sum += prize.LimitNum * prize.ItemsNum;
        }
        return sum;
    }
};

}   // namespace

TEST_F(TreasureHunt, EveryLoopPaysExactlyItsGridFromTheBottomUp) {
    Start(huntDay);
    const int gold = Count(Gold), diamonds = Count(Diamond);
    Give(Shovel, 120);
    int row = 1;
    for (int i = 0; i < 12; ++i)
        for (const TreasureDraw& draw : Draw(Ten)) {
            ASSERT_EQ(draw.Row, row);
            const bool isTop = draw.GridAfter.Find(row)->at(size_t(draw.Index)).IsUp;
            EXPECT_EQ(GetResumeBlockByRow(draw.GridAfter, row) == 0, isTop);
            EXPECT_EQ(draw.NextGrid.has_value(), isTop && row == int(draw.GridAfter.size()));
            row = draw.NextGrid ? 1 : row + isTop;
        }
    EXPECT_GT(Hunt().GameLoop.Get(), 4) << "the last layout must have repeated";
    EXPECT_EQ(Count(Shovel), 0);
    EXPECT_EQ(Count(Gold), gold + Found(Gold));
    EXPECT_EQ(Count(Diamond), diamonds + Found(Diamond));
}

TEST_F(TreasureHunt, TheSecondTryEverTakesTheTopPrizeWhileTheFirstRowIsActive) {
    Start(huntDay);
    UseGrid("1^1^1000^1^1^100001\n2^1^1^3^1000000^100001\n", "1^1^1^1\n", "0");
    const int gold = Count(Gold);
    EXPECT_EQ(Draw(Once).at(0).Index, 1) << "a price of 0 is free";
    Give(Shovel, 10);
    Draw(Ten);
    EXPECT_EQ(Hunt().GameLoop.Get(), 10);
    EXPECT_EQ(Count(Gold), gold + 10 * 1003);
    EXPECT_EQ(Draw(Once).at(0).Index, 1);
}

TEST_F(TreasureHunt, AGridThatCannotBeCompletedTakesNothing) {
    const struct {
        const char *Prizes, *Rows;
    } faults[] = {{"1^1^5^1^1^100001\n", "2^1^2^2\n1^1^1^1\n"},                     // a row without prizes
                  {"1^1^5^1^1^100001\n2^2^5^0^1^100001\n", "2^1^2^2\n1^1^1^1\n"},   // the last top prize is out
                  {"1^1^5^1^1^100001\n2^2^5^1^1^100001\n", "2^1^3^2\n1^1^1^1\n"},   // a gap
                  {"1^1^5^1^1^100001\n", "1^7^1^1\n"}};                             // no rows at all
    Start(huntDay);
    Give(Shovel, 10);
    ExpectLog("can't be completed");
    for (const auto& [prizes, rows] : faults) {
        UseGrid(prizes, rows);
        EXPECT_TRUE(Draw(Ten).empty()) << rows;
        EXPECT_EQ(Count(Shovel), 10);
    }
}

TEST_F(TreasureHunt, AStageIsDueAtItsNumberOfLoopsAndPaysOnce) {
    Start(huntDay);
    UseGrid("1^1^5^1^1^100001\n", "1^1^1^1\n", "0");
    const int diamonds = Count(Diamond);
    Draw(Once);
    EXPECT_FALSE(ClaimStage(0));
    EXPECT_FLOAT_EQ(GetStageProgress(GetStages(1), 1, TreasureBlocks()), 0.5f);
    Draw(Once);
    for (const bool isDue : {true, false}) EXPECT_EQ(ClaimStage(0), isDue);
    EXPECT_FALSE(ClaimStage(1));
    EXPECT_EQ(Count(Diamond), diamonds + 20);
}

TEST_F(TreasureHunt, APlayerDigsThroughARoundAndClaimsItsReward) {
    Start(huntDay);
    Give(Shovel, 9);
    TapSettled("CityWin/Btn_Active");
    TapSettled(window + "btn_start_10times");
    EXPECT_FALSE(Window().IsDrawing());
    EXPECT_EQ(Count(Shovel), 9);

    Give(Shovel, 31);
    game->Tap(window + "btn_skip");
    while (Hunt().GameLoop.Get() == 0) {
        const int shovels = Count(Shovel);
        game->Tap(window + "btn_start_10times");
        Window().OnStartBtnClick(Ten);
        ASSERT_EQ(Count(Shovel), shovels - 10) << "two taps pay once";
        CloseRewards();
    }
    auto& loops = Window().View().Part<engine::List>("list");
    EXPECT_EQ(static_cast<engine::UiComponent*>(loops.ItemAt(loops.FirstInView()))->Get("text_round").Title(),
              Text("Active_05_05", Hunt().GameLoop.Get() + 1));
    EXPECT_EQ(RoadDriver::TextOf("ActiveFindTreasure", "btn_res"), std::to_string(Count(Shovel)));
    EXPECT_TRUE(HasDot("ActiveFindTreasure/progress_bar/stage_0", "isRed"));
    game->Tap(window + "progress_bar/stage_0");
    CloseRewards();
    EXPECT_FALSE(HasDot("ActiveFindTreasure/progress_bar/stage_0", "isRed"));

    const auto counts = Hunt().BlockReward.Get();
    Start(huntDay + 60);
    EXPECT_TRUE(ActiveFindTreasurePresenter::IsSkip());
    for (const auto& [number, row] : TreasureBlocks())
        for (const Block& cell : row) EXPECT_EQ(cell.ObtainedTimes, counts.Get(cell.Cfg->ID));
}

TEST_F(TreasureHunt, AKillDuringATenDrawLosesNoDraw) {
    Start(huntDay);
    const int gold = Count(Gold);
    Give(Shovel, 10);
    game.reset();
    const auto play = [this] {
        Start(huntDay + 60);
        TapSettled("CityWin/Btn_Active");
        TapSettled(window + "btn_start_10times");
        game->Step(2s);
        if (!Window().IsDrawing()) return 1;
        DieAfterWrites();
    };
    ASSERT_EQ(ChildProcess(play).Wait(), -1) << "the game was not killed";
    Start(huntDay + 120);
    EXPECT_EQ(Count(Shovel), 0);
    EXPECT_EQ(Hunt().TotalTimes.Get(), 10);
    EXPECT_GT(Found(Gold), 0);
    EXPECT_EQ(Count(Gold), gold + Found(Gold));
}
