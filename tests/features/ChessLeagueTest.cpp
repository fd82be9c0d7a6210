// Auto-chess outside the battle, against the real server.
#include "app/MainScene.h"
#include "battle/XScene.h"
#include "battle/flow/MainBattle.h"
#include "data/blocks/ChessData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/ui/control/List.h"
#include "features/chess/ChessAreas.h"
#include "features/chess/ChessMatchWindows.h"
#include "features/chess/ChessRankWindows.h"
#include "features/chess/ChessVipWindow.h"
#include "features/chess/ChessWindow.h"
#include "features/chess/SelectAreaWindow.h"
#include "features/ladder/LadderHooks.h"
#include "features/level/SettlementRules.h"
#include "features/system/mail/MailManager.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/language/Text.h"
#include "framework/scene/SceneManager.h"
#include "framework/time/TimeManager.h"
#include "framework/window/NetworkPromptWindow.h"
#include "framework/window/WaittingWindow.h"
#include "net/MatchDataManager.h"
#include "net/ServiceManager.h"
#include "net/sdk/LocalGameServices.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/AutoChessRewardCfg.h"
#include "tables/HatchMonsterTypeCfg.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;
using engine::List;
using engine::UiComponent;
using GameConfig::ItemId::Gold;
using server::Fault;

namespace {

ChessData& Chess() { return GetData<ChessData>(); }
PlayerDB& Player() { return GetData<PlayerDB>(); }
const AutoChessSeasonCfg& Season() { return *ChessManager::Ins().FindCurrentSeasonCfg(); }

Fault Answer(std::string path, std::string body, int times = 0) {
    return {
        .What = Fault::Kind::Instead, .Path = "/api/auto_chess/" + path, .Times = times, .Status = 200, .Body = body};
}
Fault AnswerData(std::string path, const std::string& data) {
    return Answer(path, R"({"status":"success","data":)" + data + "}");
}
Fault Nonsense(std::string path, int times = 0) { return Answer(path, R"({"status":"success","data":{}})", times); }
constexpr const char* nonsenseLog = "the reply's data has no proper";

template <class Presenter, class Kind = UiComponent>
Kind& PartOf(std::string_view path) {
    return GetWindow<Presenter>()->View().template Part<Kind>(path);
}
template <class Presenter>
UiComponent& RowOf(std::string_view list, int index) {
    return dynamic_cast<UiComponent&>(*PartOf<Presenter, List>(list).ItemAt(index));
}

// A player who has reached the level for auto-chess and is in the city.
class ChessPlayer : public RoadDriver {
public:
    explicit ChessPlayer(std::filesystem::path device = {}, std::string name = {}) : RoadDriver(device, name) {
        EnterCity();
        engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 1);   // no offers at this level
        Player().Lv = 5;
        SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState();
    }

    void Press(const std::string& path) {
        Step(0.6s);
        Tap(path);
    }
    template <class Presenter>
    void Press(const std::string& path) {
        Press(path);
        WaitFor<Presenter>();
        Step(0.1s);
    }

    void Join(int area) {
        Press<SelectAreaPresenter>("MainTagWin/com_tag/btn4");
        RowOf<SelectAreaPresenter>("ActMain/list", area - 1).FireClick();
        Press("SelectAreaWin/ActMain/btn_sure");
        WaitUntil([] { return !Find<SelectAreaPresenter>() && !Find<WaittingPresenter>(); }, "the area");
    }

    // What the end of a game sends, and the profile by which others know the player.
    void Score(int points) {
        auto& service = *ServiceManager::Ins().GetService<ChessService>();
        const auto report = service.UpdGroup(LadderHooks::Ins().ChessSeasonStart().value(), points, ++_games);
        Chess().TotalPoint = Chess().TotalPoint + points;
        Player().AutoChessCupNum = Player().AutoChessCupNum + points;
        MatchDataManager::Ins().RefreshSelfData();
        const engine::Task<bool> saved = ServerDataManager::Ins().SaveAndWait();
        WaitUntil([&] { return report.IsDone() && saved.IsDone(); }, "the server to have the score");
    }

    // From the chess window to the end of a game in which two opponents are out, and the player gives up: the 6th
    // place.
    void PlayForSixPoints(const engine::Callback<void()>& meanwhile = [] {}) {
        Press<ChessLoadingPresenter>("ChessWin/comp_main/btn_challeng");
        WaitUntil([] { return ZaveDedi::SceneMgr().GetCurScene<battle::XScene>() != nullptr; }, "the battle");
        Step(6s);
        std::vector<battle::Opponent*> opponents = Battle().Context.Opponents.GetOpponents();
        std::erase(opponents, Battle().GetCombatant(battle::ECamp::Opponent));
        opponents[0]->HP = opponents[1]->HP = 0;
        meanwhile();
        Surrender();
    }

    void EndSeason() {
        TimeManager::SetSeconds(ChessCalendar::EndOf(GetRow<AutoChessSeasonCfg>(Chess().JoinSeasonID)) + 60);
    }
    void AwaitSettlement() {
        ChessManager::Ins().EnterScene(nullptr);
        WaitUntil([] { return Chess().JoinSeasonID == 0; }, "the settlement");
    }
    void AwaitNetworkTip() {
        WaitUntil([] { return TextOf("TipHud", "btn_tip") == Text("Tips_network_error_1"); }, "the tip");
        WaitUntil([] { return !Find<WaittingPresenter>(); }, "the end of the wait");
    }

private:
    int _games = 0;
};

std::vector<std::string> MailTexts() {
    std::vector<std::string> texts;
    for (const Mail& mail : GetData<MailData>().Mails.Get()) texts.push_back(mail.txt);
    return texts;
}

}   // namespace

TEST(ChessLeague, ASeasonRunsOnEveryDayAndEveryRankHasAReward) {
    GameDriver game;
    game.EnterCity();
    // Each jump of the clock runs a whole daily change, so it jumps once a season.
    int64_t end = CommonTools::FormatUtc8Time("202601010000");
    while (end < CommonTools::FormatUtc8Time("203801010000")) {
        TimeManager::SetSeconds(end + 1);
        ASSERT_TRUE(ChessManager::Ins().IsDuringSeason()) << end;
        ASSERT_EQ(ChessCalendar::StartOf(Season()), end);
        ASSERT_EQ(ChessManager::Ins().FindNextCloseSeasonCfg(), &Season());
        ASSERT_EQ(ChessManager::Ins().FindPrevCloseSeasonCfg(), &Season());
        ASSERT_EQ(Season().EndTime, 28);
        end = ChessCalendar::EndOf(Season());
    }
    const int areas = int(ChessAreas::Ids().size());
    for (const auto& [group, places] : {std::pair(1, 5000), std::pair(2, areas)})
        for (int place = 1; place <= places; ++place) {
            const auto pays = [group = group, place](const AutoChessRewardCfg& band) {
                return band.Group == group && ChessManager::IsInBand(band, place);
            };
            ASSERT_EQ(std::ranges::count_if(AllRows<AutoChessRewardCfg>(), pays), 1) << group << " " << place;
        }
}

TEST(ChessLeague, TheTabAsksForAnAreaUntilTheServerHasAcceptedOne) {
    ChessPlayer game;
    ExpectLog(nonsenseLog);
    game.Server().Misbehave(Nonsense("get_area", 1));
    game.Press("MainTagWin/com_tag/btn4");
    game.AwaitNetworkTip();
    EXPECT_FALSE(game.Find<ChessPresenter>());
    EXPECT_EQ(Chess().JoinSeasonID, Season().ID);

    game.Server().Misbehave(AnswerData("get_area", R"({"area":77})"));
    game.Press<SelectAreaPresenter>("MainTagWin/com_tag/btn4");
    EXPECT_EQ(RowOf<SelectAreaPresenter>("ActMain/list", 0).GetController("isSelect").Index(), 1);
    for (const int area : ChessAreas::Ids())
        EXPECT_TRUE(ChessAreas::FindIsland(PartOf<SelectAreaPresenter>("ActMain/area"), area)) << area;
    RowOf<SelectAreaPresenter>("ActMain/list", 2).FireClick();
    EXPECT_EQ(PartOf<SelectAreaPresenter>("ActMain/area/n3").GetController("state").Index(), 1);

    game.Step(3s);
    ExpectLog("closed for repairs");
    game.Server().Misbehave(
        Answer("set_area", R"({"status":"fail","data":{"error_code":9,"error":"closed for repairs"}})", 1));
    game.Press("SelectAreaWin/ActMain/btn_sure");
    game.AwaitNetworkTip();
    EXPECT_EQ(Chess().CurArenaId, 0);

    // While the server doesn't accept one, the player can turn back.
    game.Press("SelectAreaWin/btn_close");
    game.Step(0.2s);
    EXPECT_FALSE(game.Find<ChessPresenter>());
    game.Press<SelectAreaPresenter>("MainTagWin/com_tag/btn4");
    EXPECT_FALSE(PartOf<SelectAreaPresenter>("ActMain/btn_close").IsVisible());
    RowOf<SelectAreaPresenter>("ActMain/list", 2).FireClick();
    game.Press("SelectAreaWin/ActMain/btn_sure");
    game.WaitUntil([] { return !GetWindow<SelectAreaPresenter>(); }, "the choice to be accepted");
    EXPECT_EQ(Chess().CurArenaId, 3);
    EXPECT_EQ(game.TextOf("Chess", "comp_main/text_title"), Text(Season().NameKey));

    game.Press("ChessWin/btn_return");
    game.Step(0.2s);
    EXPECT_EQ(GetWindow<MainTagPresenter>()->View().Current(), EMainBtnTag::Combat);
    EXPECT_FALSE(game.Find<ChessPresenter>());
    game.Press<ChessPresenter>("MainTagWin/com_tag/btn4");
    EXPECT_FALSE(game.Find<SelectAreaPresenter>());
    game.EndSeason();
    game.Frame();
    EXPECT_EQ(game.TextOf("Chess", "comp_main/text_time"), "");
}

TEST(ChessLeague, OutsideASeasonTheTabOnlyShowsATip) {
    ChessPlayer game;
    TimeManager::SetSeconds(ChessCalendar::StartOf(AllRows<AutoChessSeasonCfg>()[0]) - 3600);
    game.Press("MainTagWin/com_tag/btn4");
    game.Step(0.2s);
    EXPECT_EQ(game.TextOf("TipHud", "btn_tip"), Text("不在赛季期间"));
    EXPECT_FALSE(game.Find<ChessPresenter>());
    EXPECT_EQ(Chess().JoinSeasonID, 0);
}

TEST(ChessLeague, TwoPlayersOfOneMachineSeeEachOtherAndMeetInALobby) {
    const TempFolder machine;
    {
        ChessPlayer anne(machine.Path(), "anne");
        Player().NickName = "Anne";
        anne.Join(2);
        anne.Score(12'345);
    }
    ChessPlayer ben(machine.Path(), "ben");
    Player().NickName = "Ben";
    ben.Join(2);
    ben.Score(9000);   // ahead of every rival
    ben.Press<ChessRankAreaPresenter>("ChessWin/comp_main/btn_rank");
    UiComponent& first = RowOf<ChessRankAreaPresenter>("rank_list", 0);
    EXPECT_EQ(first.Get("name").Title(), "Anne");
    EXPECT_EQ(first.Get("score").Title(), "12.3K");
    for (UiComponent* own :
         {&RowOf<ChessRankAreaPresenter>("rank_list", 1), &PartOf<ChessRankAreaPresenter>("self_rank")}) {
        EXPECT_EQ(own->GetController("is_self").Index(), 1);
        EXPECT_EQ(own->GetController("rank_type").Index(), 1) << "a silver medal";
    }

    ben.Press<ChessRankRewardPresenter>("ChessRankAreaWin/btn_reward");
    for (int band = 0; band < 4; ++band)
        EXPECT_EQ(RowOf<ChessRankRewardPresenter>("act_main/rank_list", band).GetController("isSelf").Index(),
                  band == 1);
    ben.Press("ChessRankRewardWin/act_main/btn_close");
    ben.Press<ChessRankGlobalPresenter>("ChessRankTagWin/BottomBar/btn_global");
    EXPECT_FALSE(ben.Find<ChessRankAreaPresenter>());
    EXPECT_EQ(RowOf<ChessRankGlobalPresenter>("rank_list", 0).Get("name").Title(), ChessAreas::NameOf(2));
    ben.Press("ChessRankTagWin/BottomBar/btn_return");
    ben.Step(0.2s);
    EXPECT_FALSE(ben.Find<ChessRankGlobalPresenter>());

    ben.Press<ChessLoadingPresenter>("ChessWin/comp_main/btn_challeng");
    EXPECT_EQ(RowOf<ChessLoadingPresenter>("lobby/list_player", 0).Get("name").Title(), "Ben");
    EXPECT_EQ(RowOf<ChessLoadingPresenter>("lobby/list_player", 1).Get("name").Title(), "Anne");
    EXPECT_EQ(MatchDataManager::Ins().OpponentData()->uname, "Anne") << "the player isn't his own opponent";
}

TEST(ChessLeague, AGameIsReachedByTapsAndLeadsBackToTheChessWindow) {
    ChessPlayer game;
    FuncPushManager::Ins().PopViews({});   // offers that are due would come instead of the chess window
    game.Join(6);
    game.Press<ChessLoadingPresenter>("ChessWin/comp_main/btn_challeng");
    EXPECT_EQ((PartOf<ChessLoadingPresenter, List>("lobby/list_player").Count()), 8);
    EXPECT_EQ(game.TextOf("ChessLoading", "lobby/spawn_desc"),
              Text(MatchDataManager::Ins().HatchMonsterType->HatchMonsterTypeText));
    game.WaitUntil([] { return ZaveDedi::SceneMgr().GetCurScene<battle::XScene>() != nullptr; }, "the battle");
    game.Step(6s);
    game.Surrender();
    game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success").starts_with('+'); }, "the points");
    game.Step(2s);
    game.GoHome();
    ASSERT_TRUE(game.WaitFor<ChessPresenter>());
    EXPECT_FALSE(game.Find<SelectAreaPresenter>());

    game.Press<ChessRankAreaPresenter>("ChessWin/comp_main/btn_rank");
    EXPECT_GT(std::stoi(game.TextOf("ChessRankArea", "self_rank/no")), 50) << "one game doesn't beat the rivals";
    EXPECT_EQ(game.TextOf("ChessRankArea", "self_rank/score"), game.TextOf("Chess", "comp_main/text_damage"));
}

TEST(ChessLeague, AGameThatTheServerMissedIsPaidAtTheNextStart) {
    const TempFolder device;
    {
        ChessPlayer game(device.Path());
        game.Join(6);
        game.Press<ChessLoadingPresenter>("ChessWin/comp_main/btn_challeng");
        game.WaitUntil([] { return ZaveDedi::SceneMgr().GetCurScene<battle::XScene>() != nullptr; }, "the battle");
        game.Step(6s);
        game.Server().Misbehave(Nonsense("upd", 0));
        ExpectLog(nonsenseLog);
        game.Surrender();
        ASSERT_TRUE(game.WaitFor<NetworkPromptWinPresenter>());
        // He left as the last one, who gets no points.
        Chess().UnpaidGames = {SettlementRules::FinishChessGame(battle::EBattleState::Lose, 2, 1)};
        Player().Lv = 1;   // no offers
        engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 0);
    }
    for (int start = 1; start <= 2; ++start) {
        RoadDriver game(device.Path());
        game.EnterCity();
        if (start == 1) {
            game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success") == "+30"; }, "the points");
            game.Step(1s);
            game.Tap("X_SettlementWin/btn_exit");
        }
        game.DeclineOffers();
        EXPECT_EQ(Player().AutoChessCupNum, 30);
    }
}

TEST(ChessLeague, AnOlderGameWaitsForTheServerWithoutThePlayer) {
    ChessPlayer game;
    game.Join(6);
    Chess().UnpaidGames = {SettlementRules::FinishChessGame(battle::EBattleState::Win, 2, 1)};
    Player().ChessVipCount = 10;   // too late for that game
    Chess().TotalPoint = 40;       // which the server has lost
    game.Press<ChessLoadingPresenter>("ChessWin/comp_main/btn_challeng");
    game.WaitUntil([] { return ZaveDedi::SceneMgr().GetCurScene<battle::XScene>() != nullptr; }, "the battle");
    game.Step(6s);
    game.Surrender();
    game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success") == "+0"; }, "the last place");
    game.Step(2s);

    game.Server().Misbehave(Nonsense("upd", 1));
    ExpectLog(nonsenseLog);
    game.GoHome();
    game.Step(2s);
    EXPECT_FALSE(game.Find<NetworkPromptWinPresenter>());

    engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 0);
    Player().Lv = 1;   // no offers
    ZaveDedi::SceneMgr().LoadScene<MainScene>();
    game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success") == "+30"; }, "the points");
    EXPECT_TRUE(Chess().UnpaidGames->empty());
    EXPECT_EQ(Player().ChessVipCount, 10);
    EXPECT_EQ(Chess().TotalPoint, 70);
}

TEST(ChessLeague, AGameThatOutlastsItsSeasonCountsForIt) {
    ChessPlayer game;
    game.Join(6);
    game.PlayForSixPoints([&] { game.EndSeason(); });
    game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success") == "+6"; }, "the points");
    game.Step(2s);
    game.GoHome();
    game.WaitUntil([] { return Chess().JoinSeasonID == 0; }, "the settlement");
    EXPECT_EQ(MailTexts().size(), 2u);

    game.Join(6);
    EXPECT_EQ(game.TextOf("Chess", "comp_main/text_damage"), "0");
    game.Press<ChessRankAreaPresenter>("ChessWin/comp_main/btn_rank");
    EXPECT_EQ(game.TextOf("ChessRankArea", "self_rank/score"), "0");
}

// The next start comes days later.
TEST(ChessLeague, AKillAfterTheGameNeitherLosesNorDoublesIt) {
    enum Moment { GivenUp, Counted, Paid };
    const struct {
        Moment When;
        int Days;
    } kills[] = {{GivenUp, 3}, {Counted, 3}, {Paid, 3}, {Counted, 40}};
    for (const auto& [when, days] : kills) {
        const TempFolder device;
        const auto playAndDie = [&, when = when] {
            ChessPlayer game(device.Path());
            game.Join(6);
            engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 0);
            Player().Lv = 1;   // no offers
            SimDataManager::Ins().ChangeResItemNum(Gold, -SimDataManager::Ins().GetResItemNum(Gold), "");
            game.PlayForSixPoints();
            game.Step(0.2s);
            while (when >= Counted && game.Server().Asked("/api/auto_chess/upd") == 0) game.Frame();
            while (when == Paid && Player().AutoChessCupNum == 0) game.Frame();
            return raise(SIGKILL);
        };
        ASSERT_EQ(ChildProcess(playAndDie).Wait(), -1);

        RoadDriver game(device.Path());
        engine::Clock::SetDeviceNow(engine::Clock::DeviceNow() + days * engine::SecondsPerDay);
        game.EnterCity();
        game.WaitUntil([] { return RoadDriver::TextOf("Settlement", "title_cup_success") == "+6"; }, "the points");
        EXPECT_EQ(SimDataManager::Ins().GetResItemNum(Gold), 100);
        EXPECT_TRUE(Chess().UnpaidGames->empty());
        const bool isSettled = days == 40;
        EXPECT_EQ(Chess().TotalPoint, isSettled ? 0 : 6);
        EXPECT_EQ(Player().AutoChessCupNum, isSettled ? 0 : 6);
        EXPECT_EQ(MailTexts().size(), isSettled ? 2u : 0u) << "the season's rewards";
    }
}

TEST(ChessLeague, ASearchOutlastsAFailingServerAndACancelledOneLeavesNothing) {
    ChessPlayer game;
    game.Join(1);
    const auto searches = [&] { return game.Server().Asked("/api/auto_chess/matching"); };
    const auto cancel = [&] {
        game.Step(0.6s);
        const UiComponent& button = PartOf<ChessMatchPresenter>("btn_cancel");
        const engine::Vector2 place = button.ToRoot({button.Width() / 2, button.Height() / 2});
        for (int tap = 0; tap < 2; ++tap) game.Tap(place.x, place.y);   // the second must not begin a new search
        game.Step(7s);
        EXPECT_FALSE(game.Find<ChessMatchPresenter>() || game.Find<ChessLoadingPresenter>());
        EXPECT_FALSE(MatchDataManager::Ins().OpponentDataList);
    };
    game.Press<ChessMatchPresenter>("ChessWin/comp_main/btn_challeng");
    game.WaitUntil([] { return MatchDataManager::Ins().OpponentDataList.has_value(); }, "the reply");
    cancel();

    for (const Fault::Kind kind : {Fault::Kind::Late, Fault::Kind::Silent}) {
        game.Server().Misbehave({.What = kind, .Path = "/api/auto_chess/matching", .Times = 1, .LateMs = 1500});
        game.Press<ChessMatchPresenter>("ChessWin/comp_main/btn_challeng");
        cancel();
    }

    ExpectLog(nonsenseLog);
    const engine::LogListener noEscape(
        [](engine::LogLevel level, std::string_view line) { EXPECT_NE(level, engine::LogLevel::Exception) << line; });
    game.Server().Misbehave(Nonsense("matching", 1));
    game.Press<ChessMatchPresenter>("ChessWin/comp_main/btn_challeng");
    game.Step(1s);   // the request has failed, and the search still seems to go on
    cancel();

    const int before = searches();
    game.Server().Misbehave(Nonsense("matching", 2));
    game.Press<ChessLoadingPresenter>("ChessWin/comp_main/btn_challeng");
    EXPECT_EQ(searches(), before + 3);
    EXPECT_TRUE(MatchDataManager::Ins().OpponentDataList);
}

TEST(ChessLeague, TheBoardsShowATipOrWhatLittleTheServerSent) {
    ChessPlayer game;
    game.Join(4);
    ExpectLog(nonsenseLog);
    game.Server().Misbehave(Nonsense("list", 1));
    game.Press("ChessWin/comp_main/btn_rank");
    game.AwaitNetworkTip();
    EXPECT_FALSE(game.Find<ChessRankTagPresenter>());

    game.Server().Misbehave(AnswerData("list", R"({"rank_value":0,"rank":0,"rank_list":[{"rank":1,"icon":999}],
        "area_rank_list":[{"rank":1,"area":99},{"rank":2,"area":1}]})"));
    game.Press<ChessRankAreaPresenter>("ChessWin/comp_main/btn_rank");
    EXPECT_EQ(game.TextOf("ChessRankArea", "self_rank/no"), Text("ArenaLeaderboard_02"));
    game.Press<ChessRankGlobalPresenter>("ChessRankTagWin/BottomBar/btn_global");
    for (const int place : {1, 2, 3})
        EXPECT_EQ(PartOf<ChessRankGlobalPresenter>("world/icon_no" + std::to_string(place)).IsVisible(), place == 2);
    game.Press<ChessRankRewardPresenter>("ChessRankGlobalWin/btn_reward");
    EXPECT_EQ(RowOf<ChessRankRewardPresenter>("act_main/rank_list", 0).GetController("isSelf").Index(), 0);
}

TEST(ChessLeague, TheBoardsAreAskedForAgainWhileThePlayerWaits) {
    ChessPlayer game;
    game.Join(4);
    game.Server().Misbehave({.What = Fault::Kind::Silent, .Path = "/api/auto_chess/list", .Times = 1});
    game.Press<WaittingPresenter>("ChessWin/comp_main/btn_rank");
    EXPECT_TRUE(game.WaitFor<ChessRankAreaPresenter>());
    game.Press("ChessRankTagWin/BottomBar/btn_return");

    ExpectLog("[NetworkError]");
    game.Server().Misbehave({.What = Fault::Kind::CutOff, .Path = "/api/auto_chess/list"});
    game.Press("ChessWin/comp_main/btn_rank");
    game.AwaitNetworkTip();
    EXPECT_FALSE(game.Find<ChessRankTagPresenter>());
}

TEST(ChessLeague, ASeasonIsMailedOnceByTheRanksAtItsEnd) {
    const TempFolder machine;
    const auto playSeason = [&](const char* name, int area, int points) {
        ChessPlayer game(machine.Path(), name);
        game.Join(area);
        game.Score(points);
    };
    playSeason("anne", 2, 50'000);
    playSeason("ben", 2, 30'000);
    playSeason("cleo", 5, 100'000);
    {
        ChessPlayer anne(machine.Path(), "anne");
        anne.EndSeason();
        anne.AwaitSettlement();
        EXPECT_EQ(MailTexts().size(), 2u) << "the first of all is paid too";
        anne.Join(7);   // her old points stay where she earned them
    }

    const auto expected = [] {
        return std::vector{Text("EMAIL_CHESS_PLAYER_TEXT", 2), Text("EMAIL_CHESS_AREA_TEXT", 2)};
    };
    {
        ChessPlayer ben(machine.Path(), "ben");
        ben.EndSeason();
        ExpectLog(nonsenseLog);
        ben.Server().Misbehave(Nonsense("list", 1));
        ChessManager::Ins().EnterScene(nullptr);
        ben.Step(1s);
        EXPECT_EQ(Chess().TotalPoint, 30'000) << "a failure changes nothing";

        ChessManager::Ins().EnterScene(nullptr);
        ben.AwaitSettlement();
        ben.Step(1s);
        EXPECT_EQ(MailTexts(), expected());
        EXPECT_EQ(Chess().CurArenaId + Chess().TotalPoint + Player().AutoChessCupNum, 0);
        EXPECT_TRUE(MailManager::Ins().CheckRedDot());
        const Mail& mail = GetData<MailData>().Mails->front();
        EXPECT_EQ(mail.forever ? 0 : mail.valid_ts - mail.ts, 28 * 86'400) << "until the next season's mail comes";
        EXPECT_EQ(mail.items.at(0).item_num,
                  RewardTools::GetRewardsByBagIDNew(GetRow<AutoChessRewardCfg>(102).Reward).at(0).Number);
    }
    ChessPlayer ben(machine.Path(), "ben");
    ben.Step(1s);
    EXPECT_EQ(MailTexts(), expected());
}

TEST(ChessLeague, ASeasonWithoutAGameOrWithoutARowEndsWithoutMail) {
    ChessPlayer game;
    game.Join(1);
    EXPECT_FALSE(ChessManager::Ins().ShouldSeasonSettlement());
    game.EndSeason();
    game.AwaitSettlement();
    Chess().JoinSeasonID = 99'999;
    Chess().CurArenaId = 3;
    game.AwaitSettlement();
    EXPECT_EQ(Chess().CurArenaId, 0);
    EXPECT_TRUE(MailTexts().empty());
}

TEST(ChessLeague, ABoughtVipCardShowsInBothWindows) {
    ChessPlayer game;
    game.Join(1);
    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::Succeed;
    game.Press<ChessVipPresenter>("ChessWin/comp_main/vip");
    game.Press<RewardPopPresenter>("ChessVipWin/action/btn_week/btn");
    HideWindow<RewardPopPresenter>();
    EXPECT_EQ(game.TextOf("ChessVip", "action/status/text_countdown"), Text("R7_Chess_19", 10));
    game.Press("ChessVipWin/action/btn_close");
    game.Step(0.2s);
    EXPECT_EQ(game.TextOf("Chess", "comp_main/text_vip_remind"), Text("R7_Chess_08", 10));
    game.Press<ChessVipPresenter>("ChessWin/comp_main/vip_count");
    EXPECT_FALSE(ChessVipPresenter::Delivery({171, "101"})) << "a card of another kind";
}
