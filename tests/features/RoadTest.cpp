#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/RoundStateSystem.h"
#include "battle/view/BattleReportWindow.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "engine/core/task/Wait.h"
#include "engine/scene/Scene.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/Window.h"
#include "support/ChildProcess.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardAnimWindow.h"

#include <gtest/gtest.h>
#include <sys/mman.h>

#include <thread>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;

namespace {

enum { Gold = 100001, Ticket = 100003, WinGold = 300, LoseGold = 100, WelcomeChest = 1007001 };

PlayerDB& Player() { return GetData<PlayerDB>(); }
int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }

void StopTheComputer() {
    for (const char* tree : {"AIOpponent(Clone)", "AIInteract(Clone)"})
        engine::Scene::DestroyNow(engine::Scene::Find(tree));
}

// The waits between the turns are skipped.
EBattleState PlayOn(RoadDriver& game, bool summons) {
    const double end = engine::Clock::UnscaledTime() + 400;
    while (!game.Battle().IsFinished() && engine::Clock::UnscaledTime() < end) {
        if (summons && game.Summon()) continue;
        if (!game.Battle().IsWaveInProgress(ECamp::Player)) game.Battle().GMEndWave();
        game.Step(0.5s);
    }
    return game.Battle().BattleState;
}

}   // namespace

TEST(Road, ANewcomerWinsHisFirstBattleAndGetsItsSpoils) {
    RoadDriver game;
    game.EnterCity();
    const int gold = Held(Gold);
    game.SailOut();
    ASSERT_EQ(PlayOn(game, true), EBattleState::Win);
    const bool opponentGaveUp = game.Battle().OpponentHp() > 0;
    game.ReadTheReport();
    EXPECT_EQ(Held(Gold), gold + WinGold);
    EXPECT_EQ(Player().CupNum, 0) << "trophies arrive in the city";
    const int won = Player().CupAddNum;
    EXPECT_GE(won, 30);
    EXPECT_EQ(game.TextOf("Settlement", "title_cup_success"), "+" + std::to_string(won));

    game.GoHome();
    EXPECT_EQ(Player().CupNum, won);
    EXPECT_EQ(Player().CupAddNum, 0);
    EXPECT_EQ(game.TextOf("City", "text_trophy_num"), std::to_string(won));
    EXPECT_EQ(Player().CompleteTimes, opponentGaveUp ? 0 : 1);
    EXPECT_EQ(TreasureChestManager::Ins().GetChests().Find(0)->Cid, WelcomeChest);
    EXPECT_EQ(CityEntries::StateOf("Task7Day"), BtnState::ShowRedPonit) << "the first week has begun";
    game.SailOut();
    EXPECT_EQ(Player().ChallengeTimes, 2);
}

TEST(Road, TheQuickestTapOnTheReportFindsTheTrophiesSettled) {
    RoadDriver game;
    game.EnterCity();
    game.SailOut();
    game.Battle().Round().GameOver(EBattleState::Win);
    game.Battle().Round().ShowResult();
    game.ReadTheReport();
    EXPECT_GT(Player().CupAddNum, 0);
    EXPECT_EQ(game.TextOf("Settlement", "title_cup_success"), "+" + std::to_string(Player().CupAddNum));
}

TEST(Road, NobodySummonsAndItIsATie) {
    RoadDriver game;
    game.EnterCity();
    const int gold = Held(Gold);
    game.SailOut();
    StopTheComputer();
    for (BattleBlock* cell : game.Battle().GetMapSystem()->GetTileBlocksByCamp(ECamp::Opponent).GetAllBlock())
        if (cell->IsFull()) cell->RemoveHero(game.Battle().GetInsID(ECamp::Opponent));
    ASSERT_EQ(PlayOn(game, false), EBattleState::Tie);
    game.ReadTheReport();
    EXPECT_EQ(game.TextOf("Settlement", "title_cup_fail"), "+0");
    game.GoHome();
    EXPECT_EQ(Held(Gold), gold + LoseGold);
    EXPECT_EQ(Player().CupNum, 0);
}

TEST(Road, AnIdlePlayerLosesTrophiesAndIsLedToHisHeroes) {
    RoadDriver game;
    game.EnterCity();
    Player().CupNum = Player().MaxCupNum = 250;
    Player().ChallengeTimes = 10;
    Player().IsFirstCombatComplete = 1;
    game.SailOut();
    ASSERT_EQ(PlayOn(game, false), EBattleState::Lose);
    game.ReadTheReport();
    const int lost = Player().CupAddNum;
    EXPECT_LT(lost, 0);
    EXPECT_EQ(game.TextOf("Settlement", "title_cup_fail"), std::to_string(lost));
    game.GoHome("btn_fail_hero");
    EXPECT_EQ(Player().CupNum, 250 + lost);
    EXPECT_EQ(Player().MaxCupNum, 250);
    EXPECT_NE(ZaveDedi::UIMgr().GetWindowWithName("HeroV2"), nullptr) << "the trophies must not cancel the jump";
    EXPECT_TRUE(TreasureChestManager::Ins().GetChests().empty());
}

TEST(Road, ASurrenderPaysLikeALossButIsNoCompletedBattle) {
    RoadDriver game;
    game.EnterCity();
    SimDataManager::Ins().TicketChanged(7, "");
    const int gold = Held(Gold);
    game.SailOut();
    EXPECT_EQ(Held(Ticket), 2);
    game.Surrender();
    game.ReadTheReport();
    EXPECT_EQ(game.TextOf("Settlement", "title_cup_fail").size(), 2u);
    game.GoHome();
    EXPECT_EQ(Held(Gold), gold + LoseGold);
    EXPECT_EQ(Player().CompleteTimes, 0);
}

TEST(Road, ARewardOfTheSettlementOffersNoWayToTheShop) {
    RoadDriver game;
    game.EnterCity();
    const auto offersAWay = [&] {
        ZaveDedi::UIMgr().ShowWindowWithName("ResPop", {int(Gold)});
        game.Step(1s);
        const BasePersenter* popUp = ZaveDedi::UIMgr().GetWindowWithName("ResPop");
        const bool hasWays = popUp->View().Part<engine::UiComponent>("NormalAction").GetController("state").Index();
        game.Tap(30, 30);
        return hasWays;
    };
    EXPECT_TRUE(offersAWay());
    game.SailOut();
    game.Surrender();
    game.ReadTheReport();
    EXPECT_FALSE(offersAWay()) << "it would close the settlement and leave an empty battle";
    game.GoHome();
}

TEST(Road, TheVersusScreensTimerEndsWithTheBattle) {
    RoadDriver game;
    game.EnterCity();
    Player().ChallengeTimes = 5;
    game.Tap("MainLevelWin/btn_challenge");
    game.WaitUntil([] { return !RoadDriver::TextOf("Match", "ship_left/oppo_name").empty(); }, "the versus screen");
    game.Step(1s);
    EXPECT_EQ(game.TextOf("Match", "ship_left/oppo_name"), ShownOpponent::Ins().OpponentName);
    EXPECT_EQ(game.TextOf("Match", "ship_left/oppo_cup_num"), std::to_string(ShownOpponent::Ins().OpponentCup));
    BattleHooks::Ins().BackToCity({});
    game.Step(5s);
    EXPECT_TRUE(ZaveDedi::UIMgr().IsOnlyCityView());
}

TEST(Road, SilverFliesToThePurseOfTheBattle) {
    RoadDriver game;
    game.EnterCity();
    game.SailOut();
    bool hasArrived = false;
    ShowRewardFlight({.StartPos = {540, 900}, .Id = 109999, .Num = 1, .callback = [&] { hasArrived = true; }});
    game.WaitUntil([&] { return hasArrived; }, "the coin");
    const engine::UiComponent& flights = *game.Find<RewardAnimPresenter>()->View().Content();
    EXPECT_EQ(flights.ChildAt(flights.ChildCount() - 1)->Position(), game.Battle().Display().GetCoinPos());
}

TEST(Road, APlayerOfThisMachineIsMetWithHisRealCrew) {
    constexpr int stripes = 508001;
    const TempFolder machine;
    std::vector<int> crew;
    {
        RoadDriver anne(machine.Path(), "anne");
        anne.EnterCity();
        Player().NickName = "Anne";
        HeroData& legend = HeroSystemManager::Ins().CreateHero(stripes, true);
        legend.Lv = 4;
        HeroRoleManager::Ins().EquipHero(legend.Uid, 1);
        crew = HeroRoleManager::Ins().GetHeroCidAndLvList();
        anne.SailOut();
        anne.Surrender();
        anne.ReadTheReport();
        anne.GoHome();
        const engine::Task<bool> saved = ServerDataManager::Ins().SaveAndWait();
        anne.WaitUntil([&] { return saved.IsDone(); }, "the server to have it");
    }
    RoadDriver ben(machine.Path(), "ben");
    ben.EnterCity();
    Player().CupNum = 50;
    ben.SailOut();
    EXPECT_EQ(ShownOpponent::Ins().OpponentName, "Anne");
    const Opponent& anne = *ben.Battle().GetCombatant(ECamp::Opponent);
    std::vector<int> met;
    for (const auto& hero : anne.DressHeros) met.insert(met.end(), {hero->Cid, hero->Lv});
    EXPECT_EQ(met, crew);
    constexpr int attack = 17;
    EXPECT_GE(anne.Attr.Get(stripes).Get(attack), 42) << "her own attributes came along";
}

TEST(Road, WhoeverQuitsAfterAWinIsPaidOnce) {
    for (const bool readsReport : {false, true}) {
        SCOPED_TRACE(readsReport);
        const TempFolder device;
        int gold = 0, cups = 0;
        {
            RoadDriver game(device.Path());
            game.EnterCity();
            gold = Held(Gold);
            game.SailOut();
            game.Battle().Surrender(ECamp::Opponent);
            game.WaitFor<BattleReportPresenter>();
            cups = Player().CupAddNum;
            if (readsReport) game.ReadTheReport();
        }
        for (int start = 1; start <= 2; ++start) {
            RoadDriver game(device.Path());
            game.EnterCity();
            if (start == 1 && !readsReport) {
                game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success") != ""; },
                               "the result");
                EXPECT_EQ(game.TextOf("Settlement", "title_cup_success"), "+" + std::to_string(cups));
                game.Step(1s);
                game.Tap("X_SettlementWin/btn_exit");
            }
            game.DeclineOffers();
            EXPECT_EQ(Held(Gold), gold + WinGold);
            EXPECT_EQ(Player().CupNum, cups);
            EXPECT_EQ(Player().CompleteTimes, 0);
            EXPECT_EQ(TreasureChestManager::Ins().GetChests().size(), 1u);
        }
    }
}

TEST(Road, AResultOfTheLastVisitAlsoLeadsToTheHeroes) {
    const TempFolder device;
    {
        RoadDriver game(device.Path());
        game.EnterCity();
        Player().ChallengeTimes = 10;
        Player().IsFirstCombatComplete = 1;
        game.SailOut();
        game.Surrender();
        game.WaitFor<BattleReportPresenter>();
    }
    RoadDriver game(device.Path());
    game.EnterCity();
    game.GoHome("btn_fail_hero");
    EXPECT_NE(ZaveDedi::UIMgr().GetWindowWithName("HeroV2"), nullptr);
}

namespace {

enum class Stage { Search, FightIsOver, Settlement, FirstTrophy };

struct Moment {
    Stage After;
    double Seconds;
};

// What the killed game had shown, and when.
struct Witness {
    int GoldBefore = 0, CupsWon = 0;
    double SettledAt = -1, KilledAt = -1;
};

bool HasReached(Stage stage) {
    switch (stage) {
        case Stage::Search:
            return true;
        case Stage::FightIsOver:
            return CurrentBattle() && CurrentBattle()->IsFinished();
        case Stage::Settlement:
            return RoadDriver::TextOf("Settlement", "title_cup_success").starts_with('+');
        case Stage::FirstTrophy:
            return Player().CupNum > 0;
    }
    return false;
}

engine::Task<> KillAt(Moment moment, Witness* witness) {
    std::optional<double> due;
    while (!due || engine::Clock::UnscaledTime() < *due) {
        co_await engine::NextFrame();
        const double now = engine::Clock::UnscaledTime();
        if (!due && HasReached(moment.After)) due = now + moment.Seconds;
        // The disk gets the real time that a frame would give it.
        if (LocalDataManager::Ins().IsWriting()) std::this_thread::sleep_for(16ms);
        if (witness->SettledAt >= 0 || !HasReached(Stage::Settlement)) continue;
        witness->SettledAt = now;
        witness->CupsWon = RoadDriver::Battle().CupChange;
    }
    witness->KilledAt = engine::Clock::UnscaledTime();
    raise(SIGKILL);
}

void CheckWhatIsLeft(const Witness& witness) {
    const int gold = Held(Gold) - witness.GoldBefore, cups = Player().CupNum;
    EXPECT_EQ(Player().CupAddNum, 0);
    EXPECT_EQ(gold, cups > 0 ? WinGold : 0) << "whoever keeps the trophies also gets the spoils";
    EXPECT_TRUE(cups == 0 || (cups >= 30 && cups <= 35)) << cups;
    if (witness.SettledAt < 0 || witness.KilledAt - witness.SettledAt <= 2) return;
    EXPECT_EQ(gold, WinGold);
    EXPECT_EQ(cups, witness.CupsWon);
}

// Checks what the last kill has left, and then plays a won battle until the next one.
int PlayUntilKilled(const std::filesystem::path& device, Witness& witness, std::optional<Moment> kill) {
    RoadDriver game(device);
    game.EnterCity();
    game.DeclineOffers();
    if (witness.KilledAt > 0) CheckWhatIsLeft(witness);
    if (testing::Test::HasFailure() || !kill) return testing::Test::HasFailure();

    Player().CupNum = 0;
    Player().ChallengeTimes = 0;   // a first battle has no boss notice to wait for
    Player().Lv = 50;              // a new level would bring gold too
    game.Step(1.5s);
    while (LocalDataManager::Ins().IsWriting()) game.Frame();
    witness = {.GoldBefore = Held(Gold)};
    const engine::Task<> killer = KillAt(*kill, &witness);
    game.SailOut();
    game.Battle().Surrender(ECamp::Opponent);
    game.ReadTheReport();
    game.Step(1s);
    game.GoHome();
    game.Step(10s);
    return 1;
}

}   // namespace

TEST(Road, AKillAtAnyMomentDoublesNothingAndLosesNothingThatWasShown) {
    const TempFolder device;
    void* shared = mmap(nullptr, sizeof(Witness), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    Witness& witness = *new (shared) Witness();
    const Moment kills[] = {{Stage::Search, 1.5},      {Stage::Search, 6.3},      {Stage::FightIsOver, 0},
                            {Stage::FightIsOver, 2.5}, {Stage::Settlement, 0},    {Stage::Settlement, 1.1},
                            {Stage::Settlement, 2.1},  {Stage::Settlement, 2.8},  {Stage::FirstTrophy, 0},
                            {Stage::FirstTrophy, 0.3}, {Stage::FirstTrophy, 1.1}, {Stage::FirstTrophy, 2.5}};
    for (const Moment kill : kills) {
        SCOPED_TRACE(testing::Message() << "the kill " << kill.Seconds << " s after stage " << int(kill.After));
        ASSERT_EQ(ChildProcess([&] { return PlayUntilKilled(device.Path(), witness, kill); }).Wait(), -1);
        ASSERT_GT(witness.KilledAt, 0) << "it crashed";
    }
    EXPECT_EQ(ChildProcess([&] { return PlayUntilKilled(device.Path(), witness, std::nullopt); }).Wait(), 0);
}
