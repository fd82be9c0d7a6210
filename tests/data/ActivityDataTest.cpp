#include "data/PlayerFixture.h"
#include "data/blocks/ActiveFindTreasureData.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/blocks/EndlessGiftData.h"
#include "data/blocks/OperationActivityData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"

using game::EActivityType;
using game::GetData;

namespace {

class ActivityDataTest : public PlayerFixture {
protected:
    ActivityDataTest()
        : PlayerFixture(
              {{"Global", "ID^Key^Num\nint^string^string[][]\n1^R7DefaultDifficultyPoint^7\n2^PlayerExp^100004\n"},
               {"Items", "ID\nint\n100001\n104002\n"},
               {"ActiveCenter", "ID^RoundID\nint^int\n3^70\n4^80\n"},
               {"ShopGiftPack", "ID^Part\nint^int\n1^70\n2^80\n3^70\n"},
               {"ArenaSeason", "ID^ExpItem\nint^int\n7^104002\n8^104002\n"}}) {}
};

}   // namespace

TEST_F(ActivityDataTest, ClosingTheGiftChainMakesOnlyItsGiftsNewAgain) {
    for (const int pack : {1, 2, 3}) game::PlayerManager::Ins().UpdateGiftTimes(pack, 1);
    auto& gifts = GetData<game::EndlessGiftData>();
    gifts.OnActivityOpen(EActivityType::EndlessGift, 3);
    gifts.Stall = 5;
    gifts.OnActivityClose(EActivityType::EndlessGift, 3);
    EXPECT_EQ(gifts.Stall, 1);
    std::vector<int> times;
    for (const int pack : {1, 2, 3}) times.push_back(game::PlayerManager::Ins().GetGiftTimes(pack));
    EXPECT_EQ(times, (std::vector{0, 1, 0}));
}

TEST_F(ActivityDataTest, TheTreasureHuntBeginsAnewButCountsAllDraws) {
    auto& hunt = GetData<game::ActiveFindTreasureData>();
    hunt.OnActivityOpen(EActivityType::ActiveFindTreasure, 12);
    hunt.TotalTimes = 11;
    hunt.ProgressReward = {0};
    hunt.UpdateBlockReward(5, 2);
    hunt.UpdateBlockReward(5, 1);
    EXPECT_EQ(hunt.BlockReward->Get(5), 3);
    hunt.GameLoopAdd();
    EXPECT_EQ(hunt.GameLoop, 1);
    EXPECT_TRUE(hunt.BlockReward->empty());
    EXPECT_EQ(hunt.ProgressReward, std::vector{0});
    hunt.OnActivityClose(EActivityType::ActiveFindTreasure, 12);
    EXPECT_EQ(hunt.GameLoop, 0);
    EXPECT_TRUE(hunt.ProgressReward->empty());
    EXPECT_EQ(hunt.TotalTimes, 11);
}

TEST_F(ActivityDataTest, ANewSeasonTakesTheExperienceOfTheOldOne) {
    auto& pass = GetData<game::ArenaSeasonPassData>();
    const auto experience = [] { return game::SimDataManager::Ins().GetResItemNum(104002); };
    game::SimDataManager::Ins().ChangeResItemNum(104002, 30, "");
    pass.CheckSeasonUpdate(7);
    EXPECT_EQ(experience(), 30) << "there was no season before";
    pass.SeasonCurLv = 9;
    pass.CheckSeasonUpdate(7);
    EXPECT_EQ(pass.SeasonCurLv, 9);
    pass.CheckSeasonUpdate(8);
    EXPECT_EQ(pass.SeasonCurLv, 1);
    EXPECT_EQ(pass.ActiveCenterId, 8);
    EXPECT_EQ(experience(), 0);
}
