// A start at a wrong date, or with the wrong tables, takes nothing from the player and pays nothing twice.
#include "app/MainScene.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/blocks/CheckInData.h"
#include "data/blocks/ChessData.h"
#include "data/blocks/MailData.h"
#include "data/blocks/SeasonData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "engine/app/Device.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/pass/ActiveSeasonPassTools.h"
#include "features/chess/ChessManager.h"
#include "features/chess/SelectAreaWindow.h"
#include "features/ladder/LadderHooks.h"
#include "features/ladder/SeasonManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "features/level/idle/AFKTool.h"
#include "features/shop/MonthCardTool.h"
#include "features/shop/offers/DailyGifts.h"
#include "features/system/mail/MailManager.h"
#include "features/task/checkin/CheckInStrip.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/time/TimeManager.h"
#include "net/ServiceManager.h"
#include "net/sdk/SdkTypes.h"
#include "server/StartConfig.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/ServedTables.h"
#include "support/TempFolder.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Diamond = 100002, GoldKey = 100132, Stamp = 104002, Crest = 104010 };
constexpr int64_t day = 86'400;
constexpr int season = 13;
constexpr int64_t seasonStart = 1'767'196'800 + (season - 1) * 28 * day, today = seasonStart + 8 * day + 3600;
constexpr int64_t in1970 = 3 * day, in2000 = 946'684'800, in2100 = 4'102'444'800;
constexpr int resetCups = 1260;   // from 1500

int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
PlayerDB& Player() { return GetData<PlayerDB>(); }

// What a wrong clock could touch.
struct Belongings {
    int Cups = 0, BestCups = 0, Keys = 0, Crests = 0, Stamps = 0;
    std::vector<int> ClaimedRanks;
    std::string Season, Pass, FestivalPass, Chess, CheckIns;
    std::map<int, int> Festivals;   // rows by type
    int ChessCups = 0;
    size_t Mails = 0;
    int64_t CardDeadline = 0;
    int CardRewards = 0;   // that are due

    static std::map<int, int> OpenFestivals() {
        std::map<int, int> rows;
        for (const auto& [type, activity] : GetData<OperationActivityData>().ActivityDatas.Get())
            rows[type] = activity.ActivityId;
        return rows;
    }
    static Belongings Now() {
        return {Player().CupNum,
                GetData<SeasonData>().SeasonMaxCupNum,
                Held(GoldKey),
                Held(Crest),
                Held(Stamp),
                Player().CupReceiveRankLevels,
                GetData<SeasonData>().ToJSON(),
                GetData<ArenaSeasonPassData>().ToJSON(),
                GetData<ActiveSeasonPassData>().ToJSON(),
                GetData<ChessData>().ToJSON(),
                GetData<CheckInData>().ToJSON(),
                OpenFestivals(),
                Player().AutoChessCupNum,
                GetData<MailData>().Mails->size(),
                MonthCardTool::GetDeadline(MonthCardType::Diamond),
                MonthCardTool::CheckMonthCardCanReceive()};
    }
};

void ExpectSame(const Belongings& now, const Belongings& before, const std::string& when) {
    EXPECT_EQ(now.Season, before.Season) << when;
    EXPECT_EQ(now.Cups, before.Cups) << when;
    EXPECT_EQ(now.Keys, before.Keys) << when;
    EXPECT_EQ(now.Crests, before.Crests) << when;
    EXPECT_EQ(now.Stamps, before.Stamps) << when;
    EXPECT_EQ(now.ClaimedRanks, before.ClaimedRanks) << when;
    EXPECT_EQ(now.Pass, before.Pass) << when;
    EXPECT_EQ(now.Festivals, before.Festivals) << when;
    EXPECT_EQ(now.FestivalPass, before.FestivalPass) << when;
    EXPECT_EQ(now.Chess, before.Chess) << when;
    EXPECT_EQ(now.CheckIns, before.CheckIns) << when;
    EXPECT_EQ(now.ChessCups, before.ChessCups) << when;
    EXPECT_EQ(now.Mails, before.Mails) << when;
    EXPECT_EQ(now.CardDeadline, before.CardDeadline) << when;
    EXPECT_EQ(now.CardRewards, before.CardRewards) << when;
}

struct StartDay {
    double Day;   // from today
    bool IsWrong = false;
};
using Life = std::pair<std::string, std::vector<StartDay>>;
constexpr bool wrong = true;

// A player in the middle of season 13 who was paid for season 12, with both passes and a card bought, a place in the
// chess league and a check-in.
class Veteran : public testing::Test {
protected:
    Veteran() {
        {
            GameDriver game(device.Path());
            Start(game, seasonStart - day);
            engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 1);
            Player().CupNum = Player().MaxCupNum = 2000;
            Player().Lv = 5;
            SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState();
            SeasonManager::Ins().InitSeasonData();
        }
        GameDriver game(device.Path());
        Start(game, today);
        Player().CupNum = 2000;
        SeasonManager::Ins().InitSeasonData();
        GetData<SeasonData>().SeasonMaxCupNum = 2000;
        Player().CupNum = 1500;
        Player().CupReceiveRankLevels = {16, 17};
        BuyPasses();
        MonthCardTool::AddMonthCard(MonthCardType::Diamond, MonthCardDurationType::Month);
        JoinChess(game);
        EXPECT_TRUE(CheckInStrip::Claim());
        game.Step(2s);
        had = Belongings::Now();
    }

    static void Start(GameDriver& game, int64_t now) {
        engine::Clock::SetDeviceNow(now);
        game.EnterCity();
        game.Step(1.5s);
    }

    static void BuyPasses() {
        EXPECT_TRUE(ArenaSeasonPassManager::Ins().Delivery({12001, "12001"}));
        OperationActivityManager::Ins().UpdateAllOperationActivites();
        ActiveSeasonPassTools::BuySeasonPass(SeasonPassLevel::SeasonPassBase);
        for (const int item : {Crest, Stamp}) SimDataManager::Ins().ChangeResItemNum(item, 130, {});
        RewardMap rewards;
        ArenaSeasonPassManager::Ins().ReceiveReward(1, ArenaSeasonPassLevel::SeasonPassBase, rewards);
        ActiveSeasonPassTools::ReceiveReward(1, SeasonPassLevel::SeasonPassBase);
    }

    static void JoinChess(GameDriver& game) {
        ChessManager& chess = ChessManager::Ins();
        chess.EnterChess();
        game.WaitFor<SelectAreaPresenter>();
        const engine::Task<bool> chosen = ChessManager::ChooseArea(2);
        game.WaitUntil([&] { return chosen.IsDone(); }, "the area");
        auto& service = *ServiceManager::Ins().GetService<ChessService>();
        const auto report = service.UpdGroup(*LadderHooks::Ins().ChessSeasonStart(), 50'000, 1);
        GetData<ChessData>().TotalPoint = 50'000;
        Player().AutoChessCupNum = 70;
        const engine::Task<bool> saved = ServerDataManager::Ins().SaveAndWait();
        game.WaitUntil([&] { return report.IsDone() && saved.IsDone(); }, "the server to have the score");
    }

    Belongings StartAt(int64_t now) {
        GameDriver game(device.Path());
        Start(game, now);
        return Belongings::Now();
    }

    // Plays a copy of his game and returns what he has in the end. He earns ten festival stamps at each right start.
    Belongings Live(const std::vector<StartDay>& starts) {
        const TempFolder copy;
        std::filesystem::copy(device.Path(), copy.Path(), std::filesystem::copy_options::recursive);
        Belongings last;
        for (const StartDay& start : starts) {
            GameDriver game(copy.Path());
            Start(game, today + std::llround(start.Day * day));
            if (!start.IsWrong) SimDataManager::Ins().ChangeResItemNum(Stamp, 10, {});
            last = Belongings::Now();
        }
        return last;
    }
    Belongings LiveWithoutMistakes(std::vector<StartDay> starts) {
        std::erase_if(starts, &StartDay::IsWrong);
        return Live(starts);
    }

    const TempFolder device;
    Belongings had;
};

}   // namespace

// His season ends in 20 days, the next one in 48. A festival pass ends in 6 days, and the next one begins in 13.
TEST_F(Veteran, HasTheSameAfterAnyClockThatWasBehind) {
    EXPECT_EQ(had.BestCups, 2000);
    EXPECT_EQ(Live({{21}}).Keys, had.Keys + 1) << "the season's end pays";
    const std::vector<Life> lives{
        {"1970, 2000 and three days back", {{-20'000, wrong}, {-9'800, wrong}, {-3, wrong}, {1}}},
        {"the last season, then the next one", {{-20, wrong}, {21}}},
        {"half a year, then a month", {{-180, wrong}, {-30, wrong}, {1}, {21}}},
        {"nine days, twice", {{-9, wrong}, {-8.4, wrong}, {1}, {21}}},
        {"nine days, twice, until the next season", {{-9, wrong}, {-8.4, wrong}, {21}}},
        {"a month, twice", {{-30, wrong}, {-29, wrong}, {21}}},
        {"a year, twice", {{-365, wrong}, {-364.3, wrong}, {1}}},
        {"a month, then nine days", {{-30, wrong}, {-9, wrong}, {1}}},
        {"nine days, for two weeks", {{-9, wrong}, {-8, wrong}, {-4, wrong}, {3, wrong}, {14}}},
        {"a month, after the season's end", {{21}, {-9, wrong}, {22}, {49}}},
        {"between two festival passes", {{7}, {3, wrong}, {14}}}};
    for (const auto& [name, starts] : lives) ExpectSame(Live(starts), LiveWithoutMistakes(starts), name);
}

TEST_F(Veteran, LosesNothingForGoodByAClockThatWasAhead) {
    const std::vector<Life> lives{{"days", {{10, wrong}, {0.1}, {1}}},
                                  {"a month, then a month back", {{30, wrong}, {0.1}, {-30, wrong}, {1}}},
                                  {"two seasons in a row", {{21, wrong}, {49, wrong}, {0.1}, {1}}},
                                  {"a year", {{365, wrong}, {0.1}, {1}}},
                                  {"2100", {{27'000, wrong}, {0.1}, {1}}}};
    for (auto [name, starts] : lives) {
        const Belongings now = Live(starts), expected = LiveWithoutMistakes(starts);
        EXPECT_EQ(now.Pass, expected.Pass) << name;
        EXPECT_EQ(now.Crests, expected.Crests) << name;
        EXPECT_EQ(now.FestivalPass, expected.FestivalPass) << name;
        EXPECT_EQ(now.Festivals, expected.Festivals) << name;
        EXPECT_EQ(now.Stamps, expected.Stamps) << name;
        EXPECT_EQ(now.CheckIns, expected.CheckIns) << name;
        for (const double end : {21, 49}) starts.push_back({end});
        ExpectSame(Live(starts), LiveWithoutMistakes(starts), name + ", after the real ends of two seasons");
    }
}

TEST_F(Veteran, IsPaidForChessThatHePlaysAfterAClockThatWasAhead) {
    const size_t mails = StartAt(today + 30 * day).Mails;
    StartAt(today + 3600);   // the server doubts this clock for half a day
    {
        GameDriver game(device.Path());
        Start(game, today + day);
        JoinChess(game);
    }
    EXPECT_EQ(StartAt(today + 49 * day).Mails, mails + 2) << "for his place and his area's";
}

TEST_F(Veteran, IsPaidForEachSeasonOnceThoughTheClockIsAheadTwice) {
    for (const double when : {50., 0.1, 1., 50., 1.1, 2., 21., 49.}) {
        GameDriver game(device.Path());
        Start(game, today + std::llround(when * day));
        Player().CupNum = 2000;
        GetData<SeasonData>().SeasonMaxCupNum = 2000;
    }
    EXPECT_EQ(StartAt(today + 77 * day).Keys, had.Keys + 3);
}

TEST_F(Veteran, BeginsEachDayAndIsPaidForEachSeasonOnce) {
    struct Habit {
        int First, Last, Pause;   // in days
    };
    for (const Habit& habit : {Habit{17, 22, 1}, {7, 56, 7}, {60, 180, 60}}) {
        const TempFolder copy;
        std::filesystem::copy(device.Path(), copy.Path(), std::filesystem::copy_options::recursive);
        int logins = 2, keys = had.Keys, lastSeason = season;
        for (int now = habit.First; now <= habit.Last; now += habit.Pause) {
            GameDriver game(copy.Path());
            Start(game, today + now * day);
            const int runningSeason = season + (now + 8) / 28;
            keys += std::exchange(lastSeason, runningSeason) != runningSeason;
            EXPECT_EQ(Player().LoginDays, ++logins) << "day " << now << ", every " << habit.Pause;
            EXPECT_EQ(Held(GoldKey), keys) << "day " << now << ", every " << habit.Pause;
            Player().CupNum = 2000;
        }
    }
}

TEST_F(Veteran, KeepsWhatTheTablesOfOneStartLack) {
    {
        GameDriver game(device.Path());
        // These tables have all other rows from calendars.
        ServeTables(game, device.Path(),
                    {{"ActiveCenter", TableText("ActiveCenter") + "900^1^^^^^^^9^0^0^^0^202001010000^0^1\n"},
                     {"ArenaSeason", TableText("ArenaSeason") + "900^0^^202001010000^1^0^\n"},
                     {"AutoChessSeason", TableText("AutoChessSeason") + "900^202001010000^^1^0^0^\n"}});
        Start(game, today);
        EXPECT_FALSE(SeasonManager::Ins().IsDuringSeason() || ChessManager::Ins().IsDuringSeason());
    }
    GameDriver game(device.Path());
    server::StartConfig config;
    config.hot_fix = {std::string(32, '0'), game.Server().Address() + "/content/missing.zip", 6};
    game.Server().Run([&](server::Store::Texts& texts) { SetStartConfig(texts, config); });
    ExpectLog("the server answered 404");
    Start(game, today);
    ExpectSame(Belongings::Now(), had, "with the built-in tables again");
}

TEST_F(Veteran, HasNoGiftThatWaitsForADateAhead) {
    const auto hasMail = [] {
        return std::ranges::count(MailManager::Ins().GetUnexpiredMails(), "10000", &Mail::mail_id) == 1;
    };
    {
        GameDriver game(device.Path());
        Start(game, today);
        DailyGifts::UpdateRefreshTime();
        MailManager::Ins().CreateLocalMailFromID(10000, {{Diamond, 7}});
        GetData<MailData>().Mails.Edit().back().forever = false;
        GetData<MailData>().Mails.Edit().back().valid_ts = int(today + 7 * day);
    }
    {
        GameDriver game(device.Path());
        Start(game, in2100);
        DailyGifts::UpdateRefreshTime();
        PlayerManager::Ins().BuyFirstRecharge(1);
        AFKTool::CollectAFKRewards(false);
        EXPECT_FALSE(hasMail());
    }
    GameDriver game(device.Path());
    Start(game, today + 3600);
    EXPECT_TRUE(hasMail());
    DailyGifts::UpdateRefreshTime();
    EXPECT_LE(DailyGifts::GetPartRemainTime(DailyGiftPackType::DailyGiftPack), day);
    EXPECT_FALSE(PlayerManager::Ins().CheckReceiveFirstReward(1, 2)) << "it can be claimed";
    AFKTool::AFKReddot();
    engine::Clock::SetDeviceNow(today + 7200);
    TimeManager::SetSeconds(today + 7200);
    EXPECT_GE(AFKTool::ElapsedSeconds(), 3500);
}

TEST_F(Veteran, KeepsAMonthCardThatHeBoughtWhileTheClockWasBehind) {
    {
        GameDriver game(device.Path());
        Start(game, in2000);
        for (const MonthCardType card : {MonthCardType::AD, MonthCardType::Diamond})
            MonthCardTool::AddMonthCard(card, MonthCardDurationType::Week);
    }
    GameDriver game(device.Path());
    Start(game, today + day);
    EXPECT_TRUE(MonthCardTool::IsMonthCardValid(MonthCardType::AD));
    EXPECT_TRUE(MonthCardTool::IsMonthCardValid(MonthCardType::Diamond));
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 1);
}

TEST_F(Veteran, KeepsAMonthCardWhoseDaysWerePaidToAClockPastItsEnd) {
    {
        GameDriver game(device.Path());
        Start(game, today + 40 * day);
        MonthCardTool::ReceiveDayRewards(MonthCardTool::CheckMonthCardCanReceive());
    }
    for (const int64_t now : {today + day, today + 2 * day, had.CardDeadline - 60}) {
        const Belongings has = StartAt(now);
        EXPECT_EQ(has.CardDeadline, had.CardDeadline);
        EXPECT_EQ(has.CardRewards, now > today + 2 * day) << "only the last day is left";
    }
}

TEST_F(Veteran, IsPaidEachDayForAMonthCardThatHeBoughtWhileTheClockWasAhead) {
    {
        GameDriver game(device.Path());
        Start(game, today + 30 * day);
        MonthCardTool::AddMonthCard(MonthCardType::Diamond, MonthCardDurationType::Week);
    }
    for (const int now : {1, 2}) StartAt(today + now * day);
    GameDriver game(device.Path());
    Start(game, today + 3 * day);
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 1);
}
