#include "battle/flow/MainBattle.h"
#include "data/DataManager.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/Controller.h"
#include "engine/ui/UiRoot.h"
#include "features/progress/chest/BoxRewardWindow.h"
#include "features/progress/chest/ChestCountdown.h"
#include "features/progress/chest/ChestRoll.h"
#include "features/progress/chest/TreasureChestDetailWindow.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/progress/chest/TreasureChestWindow.h"
#include "features/shop/AdvertisementWindow.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "net/sdk/ISSDK.h"
#include "support/ChildProcess.h"
#include "support/GameDriver.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/HeroCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/tools/ClassFuncs.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum {
    Gold = 100001,
    Diamond,
    LongChest = 1001005,
    RankChest = 1001001,
    InstantChest = 1002001,
    WelcomeChest = 1007001
};

TreasureChestManager& Chests() { return TreasureChestManager::Ins(); }
int GoldHeld() { return SimDataManager::Ins().GetResItemNum(Gold); }

int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
const TreasureChest& ChestIn(int slot) { return *Chests().GetChests().Find(slot); }
void SkipTime(int seconds) { TimeManager::SetSeconds(TimeManager::GetCurSeconds() + seconds); }
void TapSlot(GameDriver& game, int slot) { game.Tap("TreasureChestWin/list_chest/" + std::to_string(slot)); }

int ChipsHeld() {
    int chips = 0;
    for (const HeroCfg& hero : AllRows<HeroCfg>()) chips += Held(hero.ChipToHero[0]);
    return chips;
}

// Unlike Tap, this doesn't wait until the button takes taps again.
void TapTwice(GameDriver& game, const std::string& path) {
    game.Step(0.5s);
    const engine::Vector2 place = engine::UiRoot::Get().FindTapPlace(path).value();
    for (int tap = 0; tap < 2; ++tap) game.Tap(place.x, place.y);
}

void WatchReveal(GameDriver& game) {
    ASSERT_TRUE(game.WaitFor<BoxRewardPresenter>());
    game.WaitUntil([&] { return game.Find<BoxRewardPresenter>()->View().IsAnimFinished(); }, "the last chip");
    game.Tap("BoxRewardWin/loader_bg");
    game.Step(0.2s);
}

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
    const RewardShow instant = RewardTools::GetRewardShowById(InstantChest, 1);
    EXPECT_TRUE(instant.Icon.ends_with(GetRow<RankBoxCfg>(InstantChest).Icon)) << "it needs no slot";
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
    Chests().EditChest(0)->Cid = 1;
    EXPECT_FALSE(Chests().CollectChest(0)) << "the tables of this start leave it out";
    Chests().EditChest(0)->Cid = RankChest;
    EXPECT_TRUE(Chests().CollectChest(0));
    EXPECT_FALSE(Chests().CollectChest(0));
    for (int shown = 0; shown < 3; ++shown) {
        WatchReveal(game);
    }
    game.Step(1s);
    EXPECT_EQ(game.Find<BoxRewardPresenter>(), nullptr);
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

TEST(Chests, AClockThatWasSetBackDelaysAChestByItsOwnTimeAtMost) {
    GameDriver game;
    game.EnterCity();
    RewardTools::ReceiveCommonItem(RankChest, "", 1);
    SkipTime(400 * 86'400);
    ASSERT_TRUE(ChestCountdown::Unlock(0));
    SkipTime(-400 * 86'400);
    game.Step(2s);
    EXPECT_LE(ChestCountdown::RemainingSeconds(ChestIn(0)), ChestIn(0).TotalTime);
    SkipTime(ChestIn(0).TotalTime + 1);
    game.Step(2s);
    EXPECT_EQ(ChestIn(0).State, ETreasureChestState::Open);
}

TEST(ChestBar, OneIsWaitedForAndOneIsHurried) {
    const TempFolder device;
    int gold = 0, chips = 0;
    {
        RoadDriver game(device.Path());
        game.EnterCity();
        GetData<PlayerDB>().IsFirstCombatComplete = 1;   // the first battle gives the welcome chest
        GetData<PlayerDB>().Lv = 50;                     // no level's reward gets in between
        game.SailOut();
        game.Battle().Surrender(battle::ECamp::Opponent);
        game.ReadTheReport();
        game.GoHome();
        ASSERT_EQ(ChestIn(0).Cid, RankChest);
        Chests().CreateTreasureChest(LongChest);
        RewardTools::ReceiveCommonItem(Diamond, "", 35 - Held(Diamond));
        TapSlot(game, 0);
        game.Tap("TreasureChestDetailWin/btn_unlock");

        TapSlot(game, 1);
        game.Step(0.5s);
        game.Find<TreasureChestDetailPresenter>()->OnUnlockBtnClick();
        game.Tap("TreasureChestDetailWin/btn_diamond");
        EXPECT_EQ(ChestIn(1).State, ETreasureChestState::Normal) << "another one counts down, and a diamond is missing";
        RewardTools::ReceiveCommonItem(Diamond, "", 45);
        TapTwice(game, "TreasureChestDetailWin/btn_diamond");
        EXPECT_EQ(Held(Diamond), 80 - 36);
        EXPECT_EQ(ChestIn(1).State, ETreasureChestState::Open);
        gold = GoldHeld(), chips = ChipsHeld();
        game.Step(1.5s);
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_EQ(ChestIn(0).State, ETreasureChestState::Countdown);
    SkipTime(ChestCountdown::RemainingSeconds(ChestIn(0)) - 2);
    game.Step(4s);
    for (const int slot : {0, 1}) {
        const RankBoxCfg* row = ChestIn(slot).Config();
        gold += row->NormalReward, chips += row->Num;
        TapTwice(game, "TreasureChestWin/list_chest/" + std::to_string(slot));
        game.Step(0.3s);
        game.Tap(540, 900);   // too early to close it
        WatchReveal(game);
    }
    EXPECT_TRUE(Chests().GetChests().empty());
    EXPECT_EQ(GoldHeld(), gold);
    EXPECT_EQ(ChipsHeld(), chips);
}

TEST(ChestBar, OnlyWatchedVideosCountAndANewDayBringsMore) {
    GameDriver game;
    game.EnterCity();
    Chests().CreateTreasureChest(LongChest);
    ChestCountdown::Unlock(0);
    const int64_t end = ChestIn(0).OpenTimestamp;
    ISSDK::Behaviour() = ISSDK::Mood::Reward;
    TapSlot(game, 0);
    game.Tap("TreasureChestDetailWin/btn_ad");
    game.Tap("ADWin/btn_cancel");
    game.Tap("TreasureChestDetailWin/btn_ad");
    TapTwice(game, "ADWin/btn_submit");
    game.Step(0.5s);
    EXPECT_EQ(ChestIn(0).OpenTimestamp, end - 1800);
    EXPECT_EQ(Chests().GetAdCount(), 1);

    GetData<PlayerDB>().AdMonthCardDeadline = TimeManager::GetCurSeconds() + 1000;   // pays without asking
    for (int video = 0; video < Chests().GetAdMaxCount(); ++video) {
        TapSlot(game, 0);
        game.Tap("TreasureChestDetailWin/btn_ad");
    }
    EXPECT_EQ(ChestIn(0).OpenTimestamp, end - 1800 * Chests().GetAdMaxCount());
    game.Step(1.1s);
    engine::UiComponent& slot = game.Find<TreasureChestPresenter>()->View().Slot(0);
    const int price = TreasureChestManager::CalDiamondPrice(ChestCountdown::RemainingSeconds(ChestIn(0)));
    EXPECT_EQ(slot.Get("text_diamond_price").Title(), std::to_string(price));
    EXPECT_EQ(RoadDriver::TextOf("TreasureChestDetail", "pop/btn_diamond/price"), std::to_string(price));
    EXPECT_TRUE(RoadDriver::TextOf("TreasureChestDetail", "pop/btn_ad/price").starts_with("(0/"));
    const engine::UiObject& mark = slot.Get("group_ad");
    EXPECT_FALSE(mark.IsVisible());
    GetData<TreasureChestData>().AdDay = "2020-01-01";
    game.Step(1.1s);
    EXPECT_TRUE(mark.IsVisible());
}

TEST(ChestBar, NoVideoIsOfferedForAChestThatHasFinished) {
    GameDriver game;
    game.EnterCity();
    Chests().CreateTreasureChest(LongChest);
    ChestCountdown::Unlock(0);
    TapSlot(game, 0);
    game.Tap("TreasureChestDetailWin/btn_ad");
    game.Step(0.5s);
    EXPECT_TRUE(game.Find<AdvertisementPresenter>());
    SkipTime(ChestIn(0).TotalTime + 1);
    game.Step(1s);
    EXPECT_FALSE(game.Find<AdvertisementPresenter>());
}

TEST(ChestBar, TheQueueGoesOnWhileThePlayerIsAwayUntilTheCardEnds) {
    constexpr int hour = 3600;
    using enum ETreasureChestState;
    struct Case {
        int CardSeconds;
        ETreasureChestState Second, Third;
    };
    // Chests of 1, 2 and 3 hours; the player is away for 5.
    for (const Case each :
         {Case{99 * hour, Open, Countdown}, {hour * 3 / 2, Open, Normal}, {hour / 2, Normal, Normal}}) {
        SCOPED_TRACE(each.CardSeconds);
        GameDriver game;
        game.EnterCity();
        for (const int id : {1001003, 1001004, 1001005}) Chests().CreateTreasureChest(id);
        GetData<PlayerDB>().DiamondMonthCardDeadline = TimeManager::GetCurSeconds() + each.CardSeconds;
        ChestCountdown::Unlock(0);
        for (const int slot : {1, 2}) {
            TapSlot(game, slot);
            game.Step(0.3s);
            game.Tap("TreasureChestDetailWin/btn_queue");
            game.Tap("TreasureChestDetailWin/btn_close");
            EXPECT_EQ(game.Find<TreasureChestPresenter>()->View().Slot(slot).Get("text_idx").Title(),
                      std::to_string(slot));
        }
        SkipTime(5 * hour);
        game.Step(0.1s);
        EXPECT_EQ(ChestIn(0).State, Open);
        EXPECT_EQ(ChestIn(1).State, each.Second);
        EXPECT_EQ(ChestIn(2).State, each.Third);
        EXPECT_TRUE(Chests().GetAutoOpenChestQueue().empty()) << "with a new card it would never start";
        if (each.Third == Countdown) {
            EXPECT_EQ(ChestIn(2).OpenTimestamp, ChestIn(0).OpenTimestamp + 5 * hour);
        }
    }
}

TEST(ChestBar, AQueueThatAnOldSaveKeptWithoutACardEndsOrGoesOnWithANewOne) {
    for (const bool hasCard : {false, true}) {
        GameDriver game;
        game.EnterCity();
        for (const int slot : {0, 1}) {
            Chests().CreateTreasureChest(RankChest);
            Chests().AddTreasureToAutoOpenQueue(slot);
        }
        if (hasCard) GetData<PlayerDB>().DiamondMonthCardDeadline = TimeManager::GetCurSeconds() + 86'400;
        game.Step(1.1s);
        EXPECT_EQ(ChestCountdown::CountingSlot(), hasCard ? 0 : -1);
        EXPECT_EQ(Chests().GetAutoOpenChestQueue().size(), size_t(hasCard));
    }
}

TEST(ChestReveal, TheTutorialOpensTheWelcomeChestAndItsHeroIsPresented) {
    GameDriver game;
    game.EnterCity();
    Chests().CreateTreasureChest(WelcomeChest);
    EXPECT_TRUE(CommonTools::CallClassFunc("TreasureChest", "GetGuideChestBtn").Get<engine::UiObject*>());
    CommonTools::CallClassFunc("TreasureChest", "OnGuideChestBtnClick");
    game.Step(0.5s);
    CommonTools::CallClassFunc("TreasureChestDetail", "OnGuideUnlockBtnClick");
    game.Step(12s);
    TapSlot(game, 0);
    ASSERT_TRUE(game.WaitFor<SeniorRewardPresenter>());
    EXPECT_FALSE(HeroTool::CheckIsNewCard(DataManager::GlobalInt("R7GuildHeroId")));
    game.Step(2s);
    EXPECT_FALSE(game.Find<BoxRewardPresenter>()->View().IsAnimFinished());
    game.Tap(540, 900);
    WatchReveal(game);
}

TEST(ChestReveal, AKillLeavesEitherTheChestOrAllThatItHeld) {
    for (const auto delay : {0.1s, 0.8s, 2.5s}) {
        const TempFolder device;
        const auto openAndDie = [&] {
            GameDriver game(device.Path());
            game.EnterCity();
            const auto save = [&game](std::chrono::duration<double> time) {
                game.Step(time);
                while (LocalDataManager::Ins().IsWriting()) game.Frame();
            };
            RewardTools::ReceiveCommonItem(Gold, "", 5000 - GoldHeld());
            for (const HeroCfg& hero : AllRows<HeroCfg>())
                SimDataManager::Ins().ChangeResItemNum(hero.ChipToHero[0], -Held(hero.ChipToHero[0]), "");
            Chests().CreateTreasureChest(LongChest);
            Chests().EditChest(0)->State = ETreasureChestState::Open;
            save(2s);
            TapSlot(game, 0);
            save(delay);
            return raise(SIGKILL);
        };
        const auto check = [&] {
            GameDriver game(device.Path());
            game.EnterCity();
            const bool isPaid = Chests().GetChests().empty();
            const RankBoxCfg& row = GetRow<RankBoxCfg>(LongChest);
            EXPECT_TRUE(isPaid || delay < 2s);
            EXPECT_EQ(GoldHeld(), 5000 + isPaid * row.NormalReward);
            EXPECT_EQ(ChipsHeld(), isPaid * row.Num);
            return int(testing::Test::HasFailure());
        };
        ASSERT_EQ(ChildProcess(openAndDie).Wait(), -1);
        EXPECT_EQ(ChildProcess(check).Wait(), 0) << delay.count();
    }
}

TEST(Chests, GiveChipsOfEveryPirateAndSeaMonsterInTheEnd) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().CupNum = 5000;
    RewardMap seen;
    for (int roll = 0; roll < 200; ++roll)
        for (const auto& [chip, count] : RollChest(GetRow<RankBoxCfg>(1001012))) seen[chip] += count;
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        EXPECT_EQ(seen.Has(hero.ChipToHero[0]), hero.CampType != 3) << hero.ID;
}
