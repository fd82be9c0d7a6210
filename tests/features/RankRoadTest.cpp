#include "data/blocks/ShowSeniorRewardData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/List.h"
#include "features/hero/detail/HeroInfoWindow.h"
#include "features/ladder/BattleLogWindow.h"
#include "features/ladder/R7RankWindow.h"
#include "features/ladder/SeasonManager.h"
#include "features/level/MainLevelWindow.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HeroCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/CommonTools.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;
using namespace std::chrono_literals;
using engine::List;
using engine::UiComponent;
using engine::UiObject;

namespace {

enum { Gold = 100001, Hour = 3600, Day = 24 * Hour };

int HeldGold() { return SimDataManager::Ins().GetResItemNum(Gold); }
bool HasRoadDot() { return GetWindow<MainLevelPresenter>()->View().Part("redPoint").IsVisible(); }
UiObject& RoadPart(const char* path) { return GetWindow<R7RankPresenter>()->View().Part(path); }
List& Road() { return static_cast<List&>(RoadPart("list_rank")); }

UiComponent& Island(int bigRank) {
    return static_cast<UiComponent*>(Road().ItemAt(Road().Count() - 1 - bigRank))->Get<UiComponent>("n1");
}

void OpenRoad(GameDriver& game) {
    game.Tap("MainLevelWin/cup");
    game.WaitFor<R7RankPresenter>();
    game.Step(0.3s);
}

// Scrolls to the part and returns the gold that two quick taps on it brought. A new hero is presented above the
// rewards.
int TapTwice(GameDriver& game, const UiObject& part) {
    const int gold = HeldGold();
    Road().Scroll()->SetY(Road().Scroll()->Y() + part.ToRoot().y - 900);
    const engine::Vector2 place = part.ToRoot({part.Width() / 4, part.Height() / 2});
    for (int tap = 0; tap < 2; ++tap) game.Tap(place.x, place.y);
    game.Step(1.5s);
    if (game.Find<SeniorRewardPresenter>()) game.Tap("SeniorRewardWin/action");
    game.Step(0.5s);
    if (game.Find<RewardPopPresenter>()) game.Tap(540, 100);
    game.Step(0.5s);
    return HeldGold() - gold;
}

void TapLogButton(GameDriver& game) {
    int index = 0;
    for (const CityEntry* entry : CityEntries::OfList(ECityListType::RightTop)) {
        if (entry->Id == "CombatLog") break;
        index += CityEntries::IsShown(*entry);
    }
    game.Tap("CityWin/list_rightTop_btn_system/" + std::to_string(index));
    game.Step(0.5s);
}

UiComponent& Record(int index) {
    List& list = GetWindow<BattleLogPresenter>()->View().Part<List>("actMain/list_record");
    list.ScrollTo(index);
    list.Settle();
    return static_cast<UiComponent&>(*list.ItemAt(index));
}

}   // namespace

TEST(RankRoad, AReachedRankPaysOnceAlsoAfterARestart) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        GetData<PlayerDB>().CupNum = 40;
        EXPECT_TRUE(HasRoadDot());
        OpenRoad(game);
        EXPECT_EQ(TapTwice(game, Island(2).Get("n18")), 0) << "not reached";
        EXPECT_EQ(TapTwice(game, Island(0).Get("item1")), 300);
        EXPECT_EQ(TapTwice(game, Island(0).Get("n18")), 0);
        EXPECT_EQ(TapTwice(game, Island(1).Get("n18")), 400);
        EXPECT_EQ(GetData<ShowSeniorRewardData>().ShowSeniorRewardItems->back().id, 507001) << "the bull's card";
        game.Tap("R7RankWin/btn_ok");
        game.Step(2s);
        EXPECT_FALSE(HasRoadDot());
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_FALSE(HasRoadDot());
    OpenRoad(game);
    EXPECT_EQ(Island(1).GetController("status").Index(), int(RankItemState::Received));
    EXPECT_EQ(TapTwice(game, Island(1).Get("n18")), 0);
}

TEST(RankRoad, EveryRankPaysAndTheRoadBringsEveryCaptainThatItShows) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().CupNum = 5000;
    std::set<int> cards;
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) {
        const RewardMap rewards = R7RankTools::Claim(rank.ID);
        ASSERT_EQ(rewards.size(), 2u) << rank.ID;
        for (const auto& [id, count] : rewards)
            EXPECT_TRUE(!HeroTool::FindHeroCfgByCardId(id) || cards.insert(id).second)
                << "rank " << rank.ID << " brings the same hero again";
        for (const auto& heroes : rank.UnlockHero)
            for (const int id : heroes) {
                const HeroCfg& hero = GetRow<HeroCfg>(id);
                EXPECT_TRUE(hero.CampType != 3 || cards.contains(hero.ItemHeroID))
                    << "captain " << id << " comes later than rank " << rank.ID;
            }
    }
    EXPECT_FALSE(R7RankTools::GetRankCabGetReward());
}

TEST(RankRoad, OpensAtTheBoatAndPinsTheSeasonBarAboveTheFirstSeasonRank) {
    GameDriver game;
    game.EnterCity();
    for (const auto& [cups, bigRank, isPinned] :
         {std::tuple{0, 0, false}, {2200, 9, true}, {4100, 11, true}, {170, 2, false}}) {
        GetData<PlayerDB>().CupNum = cups;
        OpenRoad(game);
        const UiObject& boat = Island(bigRank).Get("img_boat");
        EXPECT_TRUE(boat.IsVisible()) << cups;
        EXPECT_GT(boat.ToRoot().y, 150) << cups;
        EXPECT_LT(boat.ToRoot().y, 1700) << cups;
        const UiObject& goal = Island(bigRank).Get("cup_num");
        EXPECT_TRUE(boat.Y() >= goal.Y() + goal.Height() || boat.Y() + boat.Height() <= goal.Y()) << cups;
        EXPECT_EQ(RoadPart("bar_com").IsVisible(), isPinned) << cups;
        EXPECT_NE(Island(6).Get("bar_com").IsVisible(), isPinned) << cups;
        game.Tap("R7RankWin/btn_ok");
        game.Step(0.3s);
    }
}

TEST(RankRoad, TheCountdownFollowsTheClockWhileTheWindowIsHidden) {
    GameDriver game;
    game.EnterCity();
    const int64_t start = CommonTools::FormatUtc8Time("202601010000"), end = start + 28 * Day;
    SeasonManager& seasons = SeasonManager::Ins();
    EXPECT_EQ(seasons.CupThreshold(), 1060);
    for (const auto& [now, text] : {std::pair{end - 5 * Hour - 30, "05:00:"}, {end - Hour - 30, "01:00:"}}) {
        TimeManager::SetSeconds(now);
        OpenRoad(game);
        EXPECT_TRUE(RoadPart("bar_com/countdown_text").Title().starts_with(text)) << text;
        game.Tap("R7RankWin/btn_ok");
        game.Step(0.3s);
    }
    for (const int64_t edge : {start, end}) {
        TimeManager::SetSeconds(edge);
        EXPECT_FALSE(seasons.IsDuringSeason());
        EXPECT_TRUE(R7RankTools::GetRankCabGetReward());
    }
    TimeManager::SetSeconds(start - 1);
    EXPECT_FALSE(R7RankTools::GetRankCabGetReward());
    EXPECT_TRUE(R7RankTools::Claim(1).empty());
}

TEST(RankRoad, TheTutorialFindsAndClaimsTheSecondRanksReward) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().CupNum = 45;
    OpenRoad(game);
    for (const char* name : {"GetGuideCenter", "GetGuideSeasonBox", "GetRewardObj"})
        EXPECT_FALSE(CommonTools::CallClassFunc("R7Rank", name).IsNone()) << name;
    CommonTools::CallClassFunc("R7Rank", "OnRewardClick");
    EXPECT_EQ(GetData<PlayerDB>().CupReceiveRankLevels.Get(), std::vector{2});
}

TEST(BattleLog, ShowsABattleThatWasPlayed) {
    RoadDriver game;
    game.EnterCity();
    TapLogButton(game);
    EXPECT_FALSE(game.Find<BattleLogPresenter>());

    game.SailOut();
    game.Surrender();
    game.ReadTheReport();
    game.GoHome();
    TapLogButton(game);
    ASSERT_TRUE(game.Find<BattleLogPresenter>());
    UiComponent& record = Record(0);
    EXPECT_EQ(record.Get("text_result").Title(), "[color=#e94281]Defeat");
    EXPECT_EQ(record.Get("text_time").Title(), "0m ago");
    EXPECT_EQ(record.Get("text_name_player").Title(), PlayerManager::Ins().GetPlayerName());
    EXPECT_NE(record.Get("text_name_op").Title(), "");
    EXPECT_EQ(record.Get<List>("list_player").Count(), 9);
    EXPECT_GE(record.Get<List>("list_op").Count(), 8);
    game.Tap("BattleLogWin/actMain/list_record/0/list_op/0");
    game.WaitFor<HeroInfoPresenter>();
}

TEST(BattleLog, TellsResultAgeAndTrophiesAndHidesWhatARecordLacks) {
    GameDriver game;
    game.EnterCity();
    struct Case {
        int Age, PlayerHP, OpponentHP, Change;
        const char *Result, *Time, *Cups;
    };
    const std::vector<Case> cases = {
        {59 * 60, 2, 0, 15, "[color=#9bd6ff]Victory", "59m ago", "100 [color=#64ff27] +15"},
        {Hour, 0, 3, -12, "[color=#e94281]Defeat", "1h ago", "100 [color=#ff6666] -12"},
        {Day, 4, 4, 0, "[color=#e94281]Defeat", "1d ago", "100  +0"},   // given up, with a card
        {Day, 0, 0, 0, "[color=#ffe7a8]Draw", "1d ago", "100  +0"},
        {-Hour, 1, 0, 1, "[color=#9bd6ff]Victory", "0m ago", "100 [color=#64ff27] +1"}};
    for (const Case& each : cases)
        GetData<LevelData>().CombatLogs.Edit().push_back({.PlayerHP = each.PlayerHP,
                                                          .OpponentHP = each.OpponentHP,
                                                          .Win = each.Change > 0,
                                                          .PlayerCup = 100,
                                                          .DifCup = each.Change,
                                                          .Time = ToDateList(TimeManager::GetCurSeconds() - each.Age),
                                                          .OpponentHeros = {999, 1, 501001, 3, 504001}});
    TapLogButton(game);
    for (int index = 0; const Case& each : cases) {
        UiComponent& record = Record(index++);
        EXPECT_EQ(record.Get("text_result").Title(), each.Result);
        EXPECT_EQ(record.Get("text_time").Title(), each.Time);
        EXPECT_EQ(record.Get("text_cup_player").Title(), each.Cups);
        EXPECT_EQ(record.Get<List>("list_op").Count(), 1);
    }
}
