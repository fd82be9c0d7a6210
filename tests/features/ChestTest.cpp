#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/progress/chest/ChestRoll.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/table/Rows.h"
#include "support/GameDriver.h"
#include "tables/HeroCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Gold = 100001, RankChest = 1001001, InstantChest = 1002001, WelcomeChest = 1007001 };

TreasureChestManager& Chests() { return TreasureChestManager::Ins(); }
int GoldHeld() { return SimDataManager::Ins().GetResItemNum(Gold); }

}   // namespace

TEST(Chests, TakeTheLowestFreeSlotAndTheFifthIsLost) {
    GameDriver game;
    game.EnterCity();
    RewardTools::ReceiveCommonItem(RankChest, "", 3);
    Chests().RemoveChest(1);
    Chests().CreateTreasureChest(WelcomeChest);
    EXPECT_EQ(Chests().GetChests().Find(1)->Cid, WelcomeChest);
    EXPECT_FALSE(Chests().IsTreasureChestFull());
    RewardTools::ReceiveCommonItem(RankChest, "", 2);
    EXPECT_EQ(Chests().GetChests().size(), 4u);
    EXPECT_TRUE(RewardTools::GetRewardShowById(RankChest, 1).Icon.ends_with("RankBox0"));
}

TEST(Chests, ArePaidOnceAndBeforeTheyAreShown) {
    GameDriver game;
    game.EnterCity();
    RewardTools::ReceiveCommonItem(RankChest, "", 4);
    const int gold = GoldHeld();
    RewardTools::ReceiveCommonItem(InstantChest, "", 2);   // although the slots are full
    const int instantGold = 2 * GetRow<RankBoxCfg>(InstantChest).NormalReward;
    EXPECT_EQ(GoldHeld(), gold + instantGold);

    EXPECT_FALSE(Chests().CollectChest(0)) << "it is still locked";
    Chests().EditChest(0)->State = ETreasureChestState::Open;
    EXPECT_TRUE(Chests().CollectChest(0));
    EXPECT_FALSE(Chests().CollectChest(0));
    for (int shown = 0; shown < 3; ++shown) {
        ASSERT_TRUE(game.WaitFor<RewardPopPresenter>());
        game.Step(2s);
        game.Tap(540, 1800);
        game.Step(0.2s);
    }
    EXPECT_EQ(game.Find<RewardPopPresenter>(), nullptr);
    EXPECT_EQ(GoldHeld(), gold + instantGold + GetRow<RankBoxCfg>(RankChest).NormalReward);
}

TEST(Chests, PayAllTheirChipsAndOnlyForAvailableHeroes) {
    GameDriver game;
    game.EnterCity();
    for (const int cups : {0, 500, 5000}) {
        GetData<PlayerDB>().CupNum = cups;
        const auto available = HeroTool::GetAvailableHeroIds().ChipIds;
        for (const RankBoxCfg& chest : AllRows<RankBoxCfg>()) {
            for (int roll = 0; roll < 10 && chest.ID != WelcomeChest; ++roll) {
                int chips = 0;
                for (const auto& [chip, count] : RollChest(chest)) {
                    EXPECT_TRUE(available.Has(chip) && count > 0) << chest.ID << ": " << chip;
                    EXPECT_NE(HeroTool::FindHeroCfgByChipId(chip)->CampType, 3);
                    chips += count;
                }
                EXPECT_EQ(chips, chest.Num) << chest.ID << " at " << cups;
            }
        }
    }
    EXPECT_TRUE(HeroTool::CheckIsNewCard(RollChest(GetRow<RankBoxCfg>(WelcomeChest)).Keys().at(0)));
}

TEST(Chests, TheQueueHoldsOnlyWaitingChests) {
    GameDriver game;
    game.EnterCity();
    RewardTools::ReceiveCommonItem(RankChest, "", 3);
    for (const int slot : {2, 0, 2, 1}) Chests().AddTreasureToAutoOpenQueue(slot);
    EXPECT_EQ(Chests().GetQueueIndexByChest(*Chests().GetChests().Find(1)), 2);
    Chests().EditChest(2)->State = ETreasureChestState::Countdown;
    Chests().RemoveChest(0);
    Chests().CreateTreasureChest(RankChest);   // doesn't inherit the place of slot 0
    EXPECT_EQ(Chests().GetAutoOpenChestQueue(), std::vector{Chests().GetChests().Find(1)});
}

TEST(Chests, PriceAndVideosFollowTheClock) {
    GameDriver game;
    game.EnterCity();
    for (const auto& [seconds, diamonds] : {std::pair(0, 0), {1, 1}, {300, 1}, {301, 2}})
        EXPECT_EQ(Chests().CalDiamondPrice(seconds), diamonds);
    Chests().CheckAndResetAdCount();
    while (!Chests().IsAdMaxCount()) Chests().AddAdCount();
    Chests().CheckAndResetAdCount();
    EXPECT_TRUE(Chests().IsAdMaxCount());
    GetData<TreasureChestData>().AdDay = "2020-01-01";
    Chests().CheckAndResetAdCount();
    EXPECT_EQ(Chests().GetAdCount(), 0);
}
