#include "battle/core/BattleHooks.h"
#include "battle/flow/MainBattle.h"
#include "battle/view/BattleReportWindow.h"
#include "data/analytics/Analytics.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/blocks/CalendarData.h"
#include "data/blocks/SeasonData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/ui/control/List.h"
#include "features/ladder/R7RankTools.h"
#include "features/ladder/SeasonManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "features/ladder/season/ArenaSeasonPassWindow.h"
#include "features/ladder/season/SeasonRankResetWindow.h"
#include "features/ladder/season/SeasonSettlementWindow.h"
#include "features/level/MainLevelWindow.h"
#include "features/level/SettlementRules.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/time/TimeManager.h"
#include "net/NetHooks.h"
#include "net/sdk/KitPayWindow.h"
#include "net/sdk/ReplenishmentHandler.h"
#include "support/ChildProcess.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/ArenaRankCfg.h"
#include "tables/ArenaRankRewardCfg.h"
#include "tables/ArenaSeasonCfg.h"
#include "tables/ArenaSeasonPassCfg.h"
#include "tables/PvPSeasonCfg.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

#include <gtest/gtest.h>

#include <csignal>

using namespace game;
using namespace std::chrono_literals;
using enum ArenaSeasonPassLevel;
using enum ArenaSeasonPassBuyLv;

namespace {

enum { Gold = 100001, Diamond = 100002, Chart = 100127, BronzeKey = 100129, GoldKey = 100132, Crest = 104010 };
constexpr int64_t day = 86'400;
constexpr int threshold = 1060, firstSeasonRank = 17;

int64_t StartOf(int season) { return 1'767'196'800 + (season - 1) * 28 * day; }
PlayerDB& Player() { return GetData<PlayerDB>(); }
SeasonData& Season() { return GetData<SeasonData>(); }
ArenaSeasonPassData& PassData() { return GetData<ArenaSeasonPassData>(); }
ArenaSeasonPassManager& Pass() { return ArenaSeasonPassManager::Ins(); }
int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
int ResetOf(int cups) { return RankTool::GetRankRewardCfg(13, RankTool::GetMainRank(cups)->ID)->SeasonRank; }
void Give(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count, {}); }

void Start(GameDriver& game, int64_t now) {
    engine::Clock::SetDeviceNow(now);
    game.EnterCity();
}

// Closes the offers and reminders that a player of this rank meets in the city.
void DeclinePopUps(GameDriver& game) {
    const auto decline = [] {
        for (BasePersenter* window : ZaveDedi::UIMgr().GetOpenWindows())
            if (const UILayer layer = window->View().Layer(); layer == UILayer::PopWin || layer == UILayer::TopWin)
                window->Close();
        return !FuncPushManager::Ins().IsRunning();
    };
    game.WaitUntil(decline, "the last pop-up");
    game.Step(0.3s);
}

// A player who has peaked at 2000 trophies in season 13 and holds 1500.
void JoinSeason13(GameDriver& game) {
    Start(game, StartOf(13) + day);
    Player().CupNum = Player().MaxCupNum = 2000;
    SeasonManager::Ins().InitSeasonData();
    Player().CupNum = 1500;
    Player().CupReceiveRankLevels = {firstSeasonRank - 1, firstSeasonRank};
}

void ExpectSeason13SettledOnce(int runningSeason) {
    EXPECT_EQ(Held(GoldKey), 1) << "the reward of 2000 trophies";
    EXPECT_EQ(Player().CupNum, ResetOf(1500));
    EXPECT_EQ(Season().JoinSeasonID, runningSeason);
    EXPECT_EQ(Season().SeasonMaxCupNum, ResetOf(1500));
    EXPECT_EQ(Player().CupReceiveRankLevels.Get(), std::vector{firstSeasonRank - 1});
}

void SailOutAsSeason13Ends(RoadDriver& game) {
    JoinSeason13(game);
    Player().IsFirstCombatComplete = 1;
    engine::Clock::SetDeviceNow(StartOf(14) + 60);
    TimeManager::SetSeconds(StartOf(14) + 60);
    game.Step(1s);
    DeclinePopUps(game);
    EXPECT_EQ(Player().CupNum, 1500) << "it waits for the next scene";
    game.SailOut();
    ExpectSeason13SettledOnce(14);
    EXPECT_FALSE(game.Find<SeasonSettlementPresenter>());
}

void WatchTheResult(GameDriver& game) {
    ASSERT_TRUE(game.WaitFor<SeasonSettlementPresenter>());
    game.Step(1s);
    EXPECT_EQ(RoadDriver::TextOf("SeasonSettlement", "stage/text_cup"), "2000");
    game.Tap("SeasonSettlementWin/light");
    ASSERT_TRUE(game.WaitFor<RewardPopPresenter>());
    game.Step(1.5s);
    game.Tap(540, 100);
    ASSERT_TRUE(game.WaitFor<SeasonRankResetPresenter>());
    for (int tap = 0; tap < 2; ++tap) {
        game.Step(0.5s);
        game.Tap(540, 900);
    }
    game.Step(6s);
    EXPECT_EQ(RoadDriver::TextOf("SeasonRankReset", "act_main/now_season/title"), std::to_string(ResetOf(1500)))
        << "an early tap closed it";
    game.Tap(540, 900);
    game.Step(0.3s);
    EXPECT_FALSE(game.Find<SeasonRankResetPresenter>());
}

void StartWithPass(GameDriver& game) {
    Start(game, StartOf(13) + day);
    Player().CupNum = Player().MaxCupNum = threshold;
    Pass().CheckUpdateSeason();
}

ArenaSeasonPassPresenter& OpenPass(GameDriver& game) {
    game.Tap("CityWin/Btn_ArenaSeasonPass");
    game.Step(0.6s);
    return *GetWindow<ArenaSeasonPassPresenter>();
}

void TapReward(GameDriver& game, int level, const char* track) {
    auto& rows = GetWindow<ArenaSeasonPassPresenter>()->View().Part<engine::List>("list");
    const auto& cell = *static_cast<engine::UiComponent*>(rows.ItemAt(level - 1))->Get<engine::List>(track).ItemAt(0);
    const engine::Vector2 middle = cell.ToRoot({cell.Width() / 2, cell.Height() / 2});
    game.Tap(middle.x, middle.y);
    game.Step(1.5s);
    game.Tap(540, 300);   // closes the reward, or the item's details
    game.Step(0.5s);
}

}   // namespace

TEST(Seasons, RunWithTheirRewardsOnEveryDayUntil2038) {
    GameDriver game;
    StartWithPass(game);
    SeasonManager& seasons = SeasonManager::Ins();
    SeasonCalendar<PvPSeasonCfg> arena;
    int checked = 0;
    for (int64_t now = StartOf(1) + 3600; now < CommonTools::FormatUtc8Time("203801180000"); now += day) {
        TimeManager::SetSeconds(now);
        ASSERT_TRUE(seasons.IsDuringSeason() && arena.FindRunning()) << now;
        const ArenaSeasonCfg& season = *seasons.FindCurrentSeasonCfg();
        if (std::exchange(checked, season.ID) == season.ID) continue;
        ASSERT_EQ(seasons.FindNextCloseSeasonCfg(), &season);
        for (const RankItem& rank : R7RankTools::GetRankItems()) ASSERT_FALSE(rank.Rewards.empty()) << season.ID;
        ASSERT_EQ(R7RankTools::GetSeasonPreview().size(), 6u) << season.ID;
        Pass().CheckUpdateSeason();
        const ArenaSeasonPassTools::Levels* levels = ArenaSeasonPassTools::GetCurSeasonCfgs();
        ASSERT_TRUE(levels) << season.ID;
        for (int level = 1; level <= 30; ++level) {
            const ArenaSeasonPassCfg* row = levels->Get(level);
            ASSERT_TRUE(row && row->Need[0] == season.ExpItem && !row->Free.empty() && !row->Base.empty());
        }
    }
    EXPECT_EQ(checked, 158);
}

TEST(Seasons, APlayerClimbsIntoTheSeasonAndHisBattlesFillThePass) {
    RoadDriver game;
    Start(game, StartOf(13) + day);
    EXPECT_EQ(NetHooks::Ins().SeasonCupThreshold(), threshold);
    Player().CupNum = Player().MaxCupNum = threshold - 10;
    Player().IsFirstCombatComplete = 1;
    game.Step(1.5s);
    EXPECT_FALSE(Pass().CheckSeasonOpen() || battle::BattleHooks::Ins().IsJoinSeason());

    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) Player().CupReceiveRankLevels.Edit().push_back(rank.ID);
    Player().CupAddNum = 30;
    FuncPushManager::Ins().PopViews();
    game.Step(3s);
    DeclinePopUps(game);
    EXPECT_TRUE(GetWindow<MainLevelPresenter>()->View().Part("redPoint").IsVisible()) << "he claimed it last season";
    EXPECT_EQ(Season().JoinSeasonID, 13);
    EXPECT_EQ(Season().SeasonMaxCupNum, threshold + 20);
    EXPECT_EQ(battle::BattleHooks::Ins().CurrentSeasonId(), 13);

    Give(Crest, 10);
    game.SailOut();
    game.Surrender();
    game.ReadTheReport();
    game.GoHome();
    EXPECT_EQ(RoadDriver::TextOf("City", "Btn_ArenaSeasonPass/probar/text_lv"), "2");

    OpenPass(game);
    const int gold = Held(Gold), diamonds = Held(Diamond), charts = Held(Chart), keys = Held(BronzeKey);
    for (const char* track : {"list_0", "list_0", "list_1"}) TapReward(game, 1, track);
    EXPECT_EQ(Held(Gold), gold + 1000);
    EXPECT_EQ(Held(Diamond), diamonds);
    for (const int level : {2, 3}) TapReward(game, level, "list_0");
    EXPECT_EQ(Held(Chart), charts + 3) << "the level that he has just reached pays";
    EXPECT_EQ(Held(BronzeKey), keys) << "the next one doesn't yet";
    game.Tap("ArenaSeasonPassWin/btn_second");
    game.Step(0.6s);
    game.Tap("KitPayWin/btn_buy");
    game.Step(1s);
    for (int tap = 0; tap < 2; ++tap) TapReward(game, 1, "list_1");
    EXPECT_EQ(Held(Diamond), diamonds + 200);
}

TEST(Seasons, AYearAwaySettlesOnceAndClearsThePass) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        JoinSeason13(game);
        Give(Crest, 30);
        ASSERT_TRUE(Pass().Delivery({12001, "12001"}));
    }
    {
        GameDriver game(device.Path());
        Start(game, StartOf(13) + 366 * day);
        ExpectSeason13SettledOnce(26);
        EXPECT_EQ(Pass().GetProgress().Level, 1);
        EXPECT_EQ(Held(Crest), 0);
        EXPECT_FALSE(Pass().CheckSeasonBuy(SeasonPassBase));
        WatchTheResult(game);
        ExpectSeason13SettledOnce(26);
    }
    GameDriver game(device.Path());
    Start(game, StartOf(13) + 367 * day);
    game.Step(1s);
    EXPECT_FALSE(game.Find<SeasonSettlementPresenter>());
    ExpectSeason13SettledOnce(26);
}

TEST(Seasons, AKillDuringTheSettlementPaysOnce) {
    for (const bool isSaved : {false, true}) {
        const TempFolder device;
        {
            GameDriver game(device.Path());
            JoinSeason13(game);
        }
        const auto play = [&] {
            GameDriver game(device.Path());
            engine::Clock::SetDeviceNow(StartOf(14) + day);
            game.WaitFor<SeasonSettlementPresenter>();
            if (isSaved) game.Step(3s);
            return raise(SIGKILL);
        };
        ASSERT_EQ(ChildProcess(play).Wait(), -1);
        GameDriver game(device.Path());
        Start(game, StartOf(14) + 2 * day);
        EXPECT_TRUE(Season().UnseenResult.Get());
        ExpectSeason13SettledOnce(14);
    }
}

TEST(Seasons, ASeasonThatEndsBeforeABattleIsShownAfterIt) {
    RoadDriver game;
    SailOutAsSeason13Ends(game);
    game.Surrender();
    game.ReadTheReport();
    game.Tap("X_SettlementWin/btn_exit");
    game.WaitFor<SeasonSettlementPresenter>();
    game.Step(1s);
    WatchTheResult(game);
}

TEST(Seasons, OneWhoQuitsInThatBattleIsShownTheEndAtTheNextStart) {
    const TempFolder device;
    {
        RoadDriver game(device.Path());
        SailOutAsSeason13Ends(game);
    }
    GameDriver game(device.Path());
    Start(game, StartOf(14) + 3600);
    WatchTheResult(game);
}

TEST(Seasons, PendingTrophiesCountForTheSeasonInWhichTheyWereWon) {
    const TempFolder device;
    RewardMap promised;
    {
        GameDriver game(device.Path());
        JoinSeason13(game);
        Player().CupAddNum = 600;
        for (const PreviewInfo& rank : R7RankTools::GetSeasonPreview())
            if (rank.Config->Rank[0] == RankTool::GetMainRank(2100)->Rank[0]) promised = rank.Rewards;
    }
    GameDriver game(device.Path());
    Start(game, StartOf(14) + day);
    const std::optional<SeasonResult>& result = Season().UnseenResult;
    ASSERT_TRUE(result);
    EXPECT_EQ(result->MaxCups, 2100);
    EXPECT_EQ(result->LastCups, 2100);
    EXPECT_EQ(result->Rewards, promised);
    EXPECT_EQ(Player().CupNum, result->ResetCups);
    EXPECT_EQ(Player().CupAddNum, 0);
}

TEST(Seasons, AWinThatIsPaidAfterTheSeasonsEndCountsForTheRankInWhichItWasWon) {
    const TempFolder device;
    int won = 0;
    {
        RoadDriver game(device.Path());
        JoinSeason13(game);
        Player().IsFirstCombatComplete = 1;
        game.SailOut();
        game.Battle().Surrender(battle::ECamp::Opponent);
        game.WaitFor<battle::BattleReportPresenter>();
        won = Player().CupAddNum;
    }
    GameDriver game(device.Path());
    Start(game, StartOf(14) + day);
    WatchTheResult(game);
    game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success") != ""; }, "the result");
    EXPECT_EQ(RoadDriver::TextOf("Settlement", "title_cup_success"), "+" + std::to_string(won));
    const int chest = RankTool::GetMainRank(1500)->RankBox;
    EXPECT_NE(chest, RankTool::GetMainRank(Player().CupNum)->RankBox);
    EXPECT_EQ(TreasureChestManager::Ins().GetChests().Get(0).Cid, chest);
}

TEST(Seasons, OnlyAPlayerWhoJoinedIsSettled) {
    GameDriver game;
    Start(game, StartOf(14) + day);
    struct Case {
        int Joined, Best, Cups, CupsAfter, JoinedAfter;
        bool IsSettled, IsPaid;
    };
    for (const Case each : {Case{0, 0, 1500, 1500, 14, false, false},
                            {14, 1600, 1500, 1500, 14, false, false},
                            {13, 1100, 1000, 1000, 0, true, true},             // fell out of the season ranks
                            {13, 5000, 5000, ResetOf(5000), 14, true, true},   // above the last rank
                            {999, 1600, 1500, 1500, 14, true, false}}) {
        GetData<CalendarData>().Seasons.Edit().clear();
        Season().JoinSeasonID = each.Joined;
        Season().SeasonMaxCupNum = each.Best;
        Player().CupNum = each.Cups;
        const int diamonds = Held(Diamond);
        SeasonManager::Ins().CheckAndSettleSeason();
        EXPECT_EQ(Player().CupNum, each.CupsAfter) << each.Best;
        EXPECT_EQ(Season().JoinSeasonID, each.JoinedAfter) << each.Best;
        EXPECT_EQ(Held(Diamond) > diamonds, each.IsPaid) << each.Best;
        EXPECT_EQ(std::exchange(Season().UnseenResult.Edit(), {}).has_value(), each.IsSettled) << each.Best;
    }
}

TEST(SeasonPass, ExperienceBecomesLevelsUpToTheLast) {
    GameDriver game;
    StartWithPass(game);
    std::vector<std::string> events;
    AnalyticsHooks::Ins().Track = [&](std::string_view event, std::string, bool) { events.emplace_back(event); };
    Give(Crest, 20 + 40 + 60 + 7);
    EXPECT_EQ(PassData().SeasonCurLv, 4);
    EXPECT_EQ(Held(Crest), 7);
    EXPECT_EQ(std::ranges::count(events, "arenaseasonpass_level_change"), 3);
    EXPECT_EQ(std::ranges::count(events, "arenaseasonpass_exp_change"), 1);
    AnalyticsHooks::Ins().Track = nullptr;

    Give(Crest, 26 * 80);
    EXPECT_TRUE(PassData().SeasonCurLv == 30 && PassData().SeasonFull == 0);
    Give(Crest, 100);
    EXPECT_TRUE(PassData().SeasonFull == 1 && Held(Crest) == 107 && Pass().GetProgress().Value == 80);
}

TEST(SeasonPass, BattlesGiveExperienceUpToTheDailyCap) {
    GameDriver game;
    StartWithPass(game);
    const auto win = [] {
        RewardMap rewards;
        SettlementRules::AddArenaSeasonPass(battle::EBattleState::Win, rewards);
        return rewards.Get(Crest);
    };
    EXPECT_EQ(win(), 20);
    PassData().TodayExpNum = 195;
    EXPECT_EQ(win(), 5);
    EXPECT_EQ(win(), 0);
    TimeManager::SetSeconds(StartOf(13) + 2 * day);
    game.Step(1.5s);
    EXPECT_EQ(win(), 20);
}

TEST(SeasonPass, AnOrderIsKeptUntilItGivesSomethingAndThatIsNoError) {
    const TempFolder device;
    const auto deliver = [](int good) { return ReplenishmentHandler::Deliver({}, {good, std::to_string(good)}); };
    {
        GameDriver game(device.Path());
        Start(game, StartOf(13) + day);
        EXPECT_FALSE(deliver(12001) || deliver(12002)) << "the pass is locked";
        Player().MaxCupNum = threshold;
        EXPECT_TRUE(deliver(12001));
        EXPECT_FALSE(deliver(12001));
        for (int order = 0; order < 4; ++order) EXPECT_EQ(deliver(12002), order < 3) << "three reach the last level";
    }
    GameDriver game(device.Path());
    Start(game, StartOf(13) + 2 * day);
    EXPECT_TRUE(Pass().CheckSeasonBuy(SeasonPassBase)) << "the next scene wiped it";
    EXPECT_TRUE(PassData().SeasonCurLv == 30 && PassData().SeasonFull == 1);
}

// He orders at level 20, and goes on playing before the store has his money.
TEST(SeasonPass, TenLevelsThatArePaidForLaterGiveThoseThatAreLeft) {
    const struct {
        int Reached;
        int64_t NextStart;
        int Level;
        bool IsDelivered;
    } cases[] = {{21, StartOf(13) + 2 * day, 30, true},
                 {30, StartOf(13) + 2 * day, 30, false},
                 {30, StartOf(14) + day, 11, true}};
    for (const auto& [reached, nextStart, level, isDelivered] : cases) {
        SCOPED_TRACE(testing::Message() << reached << ", " << nextStart);
        const TempFolder device;
        {
            GameDriver game(device.Path());
            StartWithPass(game);
            ASSERT_TRUE(Pass().Delivery({12001, "12001"}));
            PassData().SeasonCurLv = 20;
            OpenPass(game);
            for (const char* button :
                 {"ArenaSeasonPassWin/btn_buyLv", "ArenaSeasonPassWin/buy_10_money", "KitPayWin/btn_later"}) {
                game.Tap(button);
                game.Step(0.6s);
            }
            Give(Crest, 80 * (reached - 20));
            EXPECT_EQ(PassData().SeasonCurLv, reached);
        }
        GameDriver game(device.Path());
        Start(game, nextStart);
        game.Step(0.5s);
        EXPECT_EQ(PassData().SeasonCurLv, level);
        EXPECT_EQ(engine::DevicePreferences().GetText("KIT_ORDERS") == "[]", isDelivered);
    }
}

TEST(SeasonPass, SellsOnlyLevelsThatAreLeftAndClosesWithTheSeason) {
    GameDriver game;
    StartWithPass(game);
    Pass().Delivery({12001, "12001"});
    ArenaSeasonPassPresenter& window = OpenPass(game);
    game.Tap("ArenaSeasonPassWin/btn_buyLv");
    for (const auto& [level, offers] : {std::pair(29, 1), {26, 1}, {25, 2}, {21, 2}, {20, 4}}) {
        PassData().SeasonCurLv = level;
        Give(Diamond, 1);
        int offered = 0;
        for (const char* button : {"buy_1", "buy_5", "buy_10_item", "buy_10_money"})
            offered += window.View().Part(std::string("BuyLvMain/ActMain/") + button).IsEnabled();
        EXPECT_EQ(offered, offers) << level;
    }
    Give(Diamond, 550 - Held(Diamond));
    game.Tap("ArenaSeasonPassWin/buy_10_item");
    EXPECT_EQ(PassData().SeasonCurLv, 20) << "they cost 800";
    for (const char* button : {"buy_5", "buy_1"}) {
        game.Tap(std::string("ArenaSeasonPassWin/") + button);
        game.Step(0.5s);
        game.Tap("ArenaSeasonPassWin/btn_buyLv");
    }
    window.BuyLv(Level3);
    EXPECT_EQ(PassData().SeasonCurLv, 26);
    EXPECT_EQ(Held(Diamond), 0);
    PassData().SeasonCurLv = 29;
    Give(Diamond, 100);
    game.Tap("ArenaSeasonPassWin/buy_1");
    EXPECT_TRUE(PassData().SeasonCurLv == 30 && PassData().SeasonFull == 0);
    EXPECT_FALSE(window.View().Part("btn_buyLv").IsVisible());

    window.OnGetAllReward();
    EXPECT_FALSE(Pass().CheckReceiveReward());
    EXPECT_EQ(Held(GoldKey), 6);

    TimeManager::SetSeconds(StartOf(14) - 1);
    game.Step(3.5s);
    EXPECT_FALSE(game.Find<ArenaSeasonPassPresenter>());
    EXPECT_EQ(RoadDriver::TextOf("City", "Btn_ArenaSeasonPass/probar/text_lv"), "1");
}

TEST(SeasonPass, TakesNoMoneyAfterItsEnd) {
    GameDriver game;
    StartWithPass(game);
    TimeManager::SetSeconds(StartOf(14) - 30);
    OpenPass(game);
    game.Tap("ArenaSeasonPassWin/btn_second");
    game.Step(0.6s);
    EXPECT_TRUE(game.Find<KitPayPresenter>());
    TimeManager::SetSeconds(StartOf(14));
    game.Step(0.2s);
    EXPECT_FALSE(game.Find<KitPayPresenter>());
}
