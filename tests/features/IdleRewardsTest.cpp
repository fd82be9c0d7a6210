/*
 * Plays the idle rewards and patrol windows through a driven game and checks the gold, items,
 * counters and button texts that result. Each test starts its own driver, enters the city, writes
 * player state straight into the data singletons and then taps real buttons. Payouts are measured
 * as the difference in gold held before and after the taps. Elapsed time comes mostly from moving
 * the game clock, so the order of clock moves and collections within a test decides what is owed.
 */
#include "data/blocks/LevelData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "features/level/idle/AFKTool.h"
#include "features/level/idle/AFKWindow.h"
#include "features/level/idle/MainLevelPatrolWindow.h"
#include "features/level/idle/MainLevelRewardWindow.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "net/sdk/ISSDK.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/ArenaRankCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Gold = 100001, Ticket = 100003, Exp = 100004, Pass = 100140 };
// One interval pays a Sailor 66 gold, so a full hold is 12 * 66 = 792 and a patrol, worth three
// intervals, is 3 * 66 = 198.
enum { Hour = 3600, Interval = Hour, Cap = 12, Day = 24 * Hour, SailorCups = 110, SailorGold = 66, SailorPatrol = 198 };

int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
// Sets an absolute count by applying the difference: asking for 30 while holding 4 adds 26, and
// asking for fewer than are held takes some away.
void Hold(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count - Held(item), ""); }
void MoveClock(int seconds) { TimeManager::SetSeconds(TimeManager::GetCurSeconds() + seconds); }

// At a level that none of these rewards completes, unless another is given.
void EnterAsSailor(GameDriver& game, int level = 50) {
    game.EnterCity();
    PlayerDB& player = GetData<PlayerDB>();
    player.Lv = level;
    engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 1);   // no offers after a restart
    player.MaxCupNum = SailorCups;
    player.CupNum = SailorCups;
    // Comes after the fields are written, so that the entries are refreshed with the new level and
    // cups; OpenIdleRewards relies on which of them are shown.
    CityEntries::RefreshAll();
}

// The button is tapped by its position in the list, and hidden entries take no position. With
// three entries ahead of AFK, one of them hidden, the index is 2.
void OpenIdleRewards(GameDriver& game) {
    int index = 0;
    for (const CityEntry* entry : CityEntries::OfList(ECityListType::Right)) {
        if (entry->Id == "AFK") break;
        index += CityEntries::IsShown(*entry);
    }
    game.Tap("CityWin/list_right_btn_system/" + std::to_string(index));
    game.WaitFor<AFKPresenter>();
    game.Step(0.5s);
}

void OpenPatrol(GameDriver& game) {
    OpenIdleRewards(game);
    game.Tap("AFKWin/com_act/btn_quick");
    game.Step(0.5s);
}

// A payout of nothing may bring no popup, so the tap is conditional. The assertion ends only this
// helper; the calling test records the failure and carries on.
void CloseRewards(GameDriver& game) {
    game.Step(1.5s);
    if (game.Find<RewardPopPresenter>()) game.Tap(540, 1850);
    game.Step(0.5s);
    ASSERT_FALSE(game.Find<RewardPopPresenter>());
}

// Returns the gold that two quick taps on the button brought.
template <class Presenter>
int TapTwice(GameDriver& game, const char* button) {
    const int gold = Held(Gold);
    // The place is worked out once, before the first tap, because that tap may close the window or
    // cover it. The second tap then hits the same screen point, so a button that paid twice would
    // show up as doubled gold.
    const engine::UiObject& part = game.Find<Presenter>()->View().Part(button);
    const engine::Vector2 place = part.ToRoot({part.Width() / 2, part.Height() / 2});
    for (int tap = 0; tap < 2; ++tap) game.Tap(place.x, place.y);
    CloseRewards(game);
    return Held(Gold) - gold;
}

// Opens the window only if needed: a collection that pays closes it, while one that pays nothing
// leaves it open.
int Collect(GameDriver& game) {
    if (!game.Find<AFKPresenter>()) OpenIdleRewards(game);
    return TapTwice<AFKPresenter>(game, "com_act/btn_get");
}

// Needs the patrol window to be open already; it stays open afterwards, so calls can follow one
// another.
int Patrol(GameDriver& game) { return TapTwice<MainLevelPatrolPresenter>(game, "act/btn_confirm"); }

}   // namespace

TEST(IdleRewards, APlayerBeyondTheLastLevelIsPaidForIt) {
    GameDriver game;
    EnterAsSailor(game);
    GetData<LevelData>().CurrentLevel = 42;
    EXPECT_EQ(Collect(game), Cap * SailorGold);
    Hold(Pass, 1);
    OpenPatrol(game);
    EXPECT_EQ(Patrol(game), SailorPatrol);
}

TEST(IdleRewards, PayWholeIntervalsUpToTheCapAndOnlyOnce) {
    GameDriver game;
    EnterAsSailor(game);
    // The dot is off even though the next collection pays all twelve units, so a newcomer's full
    // hold does not light it.
    EXPECT_FALSE(AFKTool::AFKReddot());
    EXPECT_EQ(Collect(game), Cap * SailorGold) << "a newcomer finds the hold full";
    EXPECT_FALSE(game.Find<AFKPresenter>());

    struct Case {
        int Away, Units;
        bool HasDot;
    };
    // The cases run in order, each collection starting the period for the next. 1.9 hours pay one
    // whole unit without a dot, two hours pay two, and 40 days, or 960 hours, stop at 12. The
    // empty case is last because it leaves the window open for the countdown read below.
    for (const Case away :
         {Case{Interval * 19 / 10, 1, false}, {2 * Hour, 2, true}, {40 * Day, Cap, true}, {0, 0, false}}) {
        MoveClock(away.Away);
        EXPECT_EQ(AFKTool::AFKReddot(), away.HasDot) << away.Away;
        EXPECT_EQ(Collect(game), away.Units * SailorGold) << away.Away;
    }
    // A few seconds have passed since the last paid collection, so only the hours and minutes of
    // the countdown are compared.
    EXPECT_TRUE(RoadDriver::TextOf("AFK", "com_act/btn_get").starts_with("00:59:"));
    MoveClock(Interval);   // while the window is open
    game.Step(0.1s);
    EXPECT_EQ(RoadDriver::TextOf("AFK", "com_act/btn_get"), "Claim");
    EXPECT_EQ(Collect(game), SailorGold);
}

// Each look at the window rolls the hold anew.
TEST(IdleRewards, PayWhatTheWindowShows) {
    GameDriver game;
    EnterAsSailor(game);
    const auto hold = [] { return AFKTool::GetAFkRewards(false); };
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) {
        // One cup short of the row's UpRank, which the test takes as still belonging to that rank.
        GetData<PlayerDB>().CupNum = rank.UpRank - 1;
        // Two consecutive calls must agree, and five rounds per rank give a chance mismatch more
        // opportunities to show.
        for (int look = 0; look < 5; ++look) EXPECT_EQ(hold(), hold()) << rank.ID;
    }
}

TEST(IdleRewards, AClockThatIsSetBackPaysNothingAndRestartsThePeriod) {
    GameDriver game;
    EnterAsSailor(game);
    Collect(game);
    MoveClock(-5 * Hour);
    EXPECT_TRUE(AFKTool::GetAFkRewards(false).empty());
    EXPECT_EQ(Collect(game), 0);
    // Had the period not restarted, its start would still lie about four hours ahead here and this
    // collection would pay nothing.
    MoveClock(Interval);
    EXPECT_EQ(Collect(game), SailorGold);
}

TEST(IdleRewards, AVideosPayoutLeavesThePeriodRunning) {
    GameDriver game;
    EnterAsSailor(game);
    // Puts three units in the hold, so the payout for two below cannot be mistaken for a normal
    // collection, and the unchanged count of three proves that the period was not reset.
    GetData<LevelData>().UpdateAFKTiming(TimeManager::GetCurSeconds() - 3 * Interval);
    const int gold = Held(Gold);
    AFKTool::CollectAFKRewards(true);
    EXPECT_EQ(Held(Gold) - gold, AFKTool::GetGoldByTimes(2));
    EXPECT_EQ(AFKTool::GetUnits(false), 3);
    EXPECT_EQ(GetData<LevelData>().AFKAdTimes, 1);
}

TEST(IdleRewards, GrowWithEveryBigRankAndAPatrolPaysThreeHoursOfThem) {
    GameDriver game;
    game.EnterCity();
    AFKTool::BaseReward before;
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) {
        // Keeps one row per big rank, since strict growth is demanded only between those.
        if (rank.Rank[1] != 1) continue;
        GetData<PlayerDB>().CupNum = rank.UpRank - 1;
        const AFKTool::BaseReward unit = AFKTool::GetCurBaseReward();
        EXPECT_GT(unit.Gold, before.Gold) << rank.ID;
        EXPECT_GT(unit.Exp, before.Exp) << rank.ID;
        const RewardMap patrol = RewardTools::GetCommonItemDictByDropsNew({{20301, 1}});
        EXPECT_EQ(patrol.Get(Gold), AFKTool::GetGoldByTimes(3)) << rank.ID;
        EXPECT_EQ(patrol.Get(Exp), unit.Exp * 3 * Hour / Interval) << rank.ID;
        before = unit;
    }
}

TEST(IdleRewards, TheFirstCollectionBringsAPlayerLevel) {
    GameDriver game;
    // Level 1 is low enough for the experience of a newcomer's full hold to complete it, unlike
    // the default of 50.
    EnterAsSailor(game, 1);
    OpenIdleRewards(game);
    game.Tap("AFKWin/com_act/btn_get");
    game.Step(1s);
    EXPECT_EQ(GetData<PlayerDB>().Lv, 2);
}

TEST(Patrol, TakesPassesFirstThenTicketsUpToTheDailyLimit) {
    GameDriver game;
    EnterAsSailor(game);
    Hold(Pass, 1);
    // One ticket short of the price of 5, so the first patrol can only be paid with the pass, and
    // afterwards the price is shown in red.
    Hold(Ticket, 4);
    OpenPatrol(game);
    const auto timesLeft = [] { return RoadDriver::TextOf("MainLevelPatrol", "act/text_times_count"); };

    EXPECT_EQ(Patrol(game), SailorPatrol);
    EXPECT_EQ(Held(Pass), 0);
    EXPECT_EQ(timesLeft(), "3/3");
    EXPECT_EQ(RoadDriver::TextOf("MainLevelPatrol", "act/btn_confirm"), "[color=#FF0000]5[/color]");

    Hold(Ticket, 30);
    // Three patrols at 5 tickets take 30 down to 15; the fourth is refused by the limit, not for
    // want of tickets. The unary plus turns the enumerator into an int, because a braced list in a
    // range-for needs a single type.
    for (const int expected : {+SailorPatrol, +SailorPatrol, +SailorPatrol, 0}) EXPECT_EQ(Patrol(game), expected);
    EXPECT_EQ(Held(Ticket), 15);
    EXPECT_EQ(timesLeft(), "0/3");

    GetData<PlayerDB>().DiamondMonthCardDeadline = TimeManager::GetCurSeconds() + Hour;
    EXPECT_EQ(Patrol(game), SailorPatrol) << "the card lifts the limit";
    // Counts the pass patrol, three on tickets and one under the card; the refused one adds
    // nothing.
    EXPECT_EQ(GetData<PlayerDB>().PatrolTimes, 5);

    GetData<PlayerDB>().DiamondMonthCardDeadline = TimeManager::GetCurSeconds() - 1;
    // The deadline was written directly into the data, so the open window has to be redrawn before
    // its text is read.
    GetWindow<MainLevelPatrolPresenter>()->SetView();
    EXPECT_EQ(timesLeft(), "0/3") << "the card has ended";

    Hold(Ticket, 4);
    game.Tap("MainLevelPatrol/act/btn_confirm");
    game.Step(0.5s);
    EXPECT_EQ(Held(Ticket), 4);
    EXPECT_EQ(GetData<PlayerDB>().PatrolTimes, 5);
}

TEST(Patrol, LimitsAndTheIdlePeriodSurviveARestartAndEndWithTheDay) {
    // Declared outside the block so that the folder outlives the first driver, whose destruction
    // at the closing brace plays the part of quitting the game.
    const TempFolder device;
    {
        GameDriver game(device.Path());
        EnterAsSailor(game);
        Collect(game);
        Hold(Ticket, 30);
        OpenPatrol(game);
        for (int patrol = 0; patrol < 3; ++patrol) Patrol(game);
        const int gold = Held(Gold);
        ISSDK::Behaviour() = ISSDK::Mood::Reward;
        game.Tap("MainLevelPatrol/act/btn_ad");
        game.Tap("ADWin/btn_submit");
        game.WaitFor<RewardPopPresenter>();
        EXPECT_EQ(Held(Gold) - gold, SailorPatrol);
        game.Step(2s);
    }
    GameDriver game(device.Path());
    game.EnterCity();
    // A lost period would make the player a newcomer again and pay 792. As nothing is paid, the
    // window stays open for the next tap.
    EXPECT_EQ(Collect(game), 0);
    game.Tap("AFKWin/com_act/btn_quick");
    game.Step(0.5s);
    EXPECT_FALSE(game.Find<MainLevelPatrolPresenter>()->View().Part("act/btn_ad").IsVisible());
    // There are still 15 tickets, so it is the restored daily count that refuses.
    EXPECT_EQ(Patrol(game), 0);

    // A full day crosses a day boundary whatever the starting hour, and the patrol window is left
    // open to show that it renews itself.
    MoveClock(Day);
    game.Step(1s);
    EXPECT_EQ(Patrol(game), SailorPatrol);
    EXPECT_TRUE(game.Find<MainLevelPatrolPresenter>()->View().Part("act/btn_ad").IsVisible());
}

TEST(Patrol, TheRewardListTakesNoTapsWhileItOpens) {
    GameDriver game;
    game.EnterCity();
    auto& window = ShowWindow<MainLevelRewardPresenter>(std::vector{RewardTools::GetRewardShowById(Gold, 5)});
    // The first click comes 0.1 seconds after opening and must be ignored; the second, about 0.7
    // seconds after, must close the window.
    for (const bool staysOpen : {true, false}) {
        game.Step(0.1s);
        window.View().Part("act/btn_confirm").FireClick();
        game.Step(0.5s);
        EXPECT_EQ(game.Find<MainLevelRewardPresenter>() != nullptr, staysOpen);
    }
}
