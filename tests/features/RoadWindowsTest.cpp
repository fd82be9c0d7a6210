#include "battle/core/Combatant.h"
#include "data/blocks/ChessData.h"
#include "data/blocks/LevelData.h"
#include "data/blocks/TechnologyData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/PeripheryAttrManager.h"
#include "features/ladder/LadderHooks.h"
#include "features/ladder/R7RankTrophyAnimWindow.h"
#include "features/ladder/R7RankWindow.h"
#include "features/ladder/SearchOpponentWindow.h"
#include "features/level/MainLevelWindow.h"
#include "features/level/SettlementRules.h"
#include "features/level/SettlementWindow.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/window/NetworkPromptWindow.h"
#include "net/sdk/ISSDK.h"
#include "support/ExpectLog.h"
#include "support/RoadDriver.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/tools/CommonTools.h"

#include <gtest/gtest.h>

using namespace game;
using battle::CombatType;
using battle::EBattleState;
using namespace std::chrono_literals;

namespace {

enum { Gold = 100001, Ticket = 100003, Polly = 501001, Attack = 17 };

PlayerDB& Player() { return GetData<PlayerDB>(); }
int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }

// Returns the trophies after each step of the animation.
std::vector<int> Animate(GameDriver& game, int cups, int change) {
    Player().CupNum = cups;
    Player().CupAddNum = change;
    std::vector<int> steps;
    const auto watch = Player().RegisterPropertyChangedCallback(
        "CupNum", [&steps](PropertyChangedCallbackArgs&) { steps.push_back(Player().CupNum); });
    FuncPushManager::Ins().PopViews();
    const auto isOver = [] {
        if (BasePersenter* checkIn = ZaveDedi::UIMgr().GetWindowWithName("CheckIn")) checkIn->Close();
        return !FuncPushManager::Ins().IsRunning();
    };
    game.WaitUntil(isOver, "the trophies");
    EXPECT_EQ(Player().CupAddNum, 0);
    return steps;
}

}   // namespace

TEST(Search, TurningBackCostsNothing) {
    RoadDriver game;
    game.EnterCity();
    SimDataManager::Ins().TicketChanged(5, "");
    game.Tap("MainLevelWin/btn_challenge");
    game.Step(1.2s);
    EXPECT_EQ(game.Find<MainLevelPresenter>(), nullptr);
    EXPECT_FLOAT_EQ(engine::Camera::Main()->Size, 15);
    game.Tap("SearchOpponentWin/btn_cancel");
    game.Step(10s);
    EXPECT_NE(game.Find<MainLevelPresenter>(), nullptr);
    EXPECT_FLOAT_EQ(engine::Camera::Main()->Size, 10);
    EXPECT_EQ(Held(Ticket), 5);
    EXPECT_EQ(Player().ChallengeTimes, 0);
    game.SailOut();
    EXPECT_EQ(Held(Ticket), 0);
    EXPECT_LT(battle::ShownOpponent::Ins().OpponentCup, 10);
}

TEST(Trophies, ArriveInStepsAndAnnounceANewTierOnce) {
    GameDriver game;
    game.EnterCity();
    std::vector<int> tiers;
    const auto listener = ZaveDedi::EventMgr().Add(
        EventConfig::OnRankUp, [&](const OnRankUpEventMsg& rank) { tiers.push_back(rank.BigRank); });
    EXPECT_EQ(Animate(game, 0, 1), std::vector{1});
    EXPECT_EQ(Animate(game, 20, 23), (std::vector{23, 26, 29, 31, 33, 35, 37, 39, 41, 43}));
    EXPECT_EQ(RoadDriver::TextOf("MainLevel", "rank_level"), "Sailor I");
    Animate(game, 70, 30);   // only a star more
    EXPECT_EQ(tiers, std::vector{1});
    EXPECT_EQ(Player().MaxCupNum, 100);
    EXPECT_EQ(Animate(game, 2, -3).back(), 0);

    auto& window = ZaveDedi::UIMgr().ShowWindow<R7RankTrophyAnimPresenter>();
    EXPECT_EQ(window.View().Content()->ChildCount(), 4) << "no landed trophy stays";
}

TEST(MainLevel, ShowsTheRankBandAndTheSeasonsCountdown) {
    GameDriver game;
    game.EnterCity();
    MainLevelView& view = game.Find<MainLevelPresenter>()->View();
    const auto& bar = view.Part<engine::ProgressBar>("rank_pb");
    Player().CupNum = 50;
    EXPECT_DOUBLE_EQ(bar.Value() / bar.Max(), 0.25);
    Player().CupNum = 100'000;
    EXPECT_DOUBLE_EQ(bar.Value() / bar.Max(), 1);

    LadderHooks::Ins().JoinedSeasonEnd = [end = CommonTools::GetUtcTimeStamp() + 4] { return end; };
    game.Step(1.5s);
    EXPECT_TRUE(view.Part("text_time").IsShown());
    game.Step(4s);
    EXPECT_FALSE(view.Part("text_time").IsShown());

    for (const char* part : {"rank_back", "cup"}) {
        game.Tap(std::string("MainLevelWin/") + part);
        EXPECT_TRUE(game.WaitFor<R7RankPresenter>()) << part;
        game.Tap("R7RankWin/btn_ok");
        game.Step(0.2s);
    }
}

TEST(MainLevel, TheHiddenLevelRowShowsTheWavesAndItsBoxesPayOnce) {
    GameDriver game;
    game.EnterCity();
    MainLevelPresenter& tab = *game.Find<MainLevelPresenter>();
    MainLevelView& view = tab.View();
    LevelData& levels = GetData<LevelData>();
    levels.MaxLayer = 5;
    view.RefreshLevel({{1, EMainLevelState::Boss}}, 0);
    view.Part<engine::List>("com/group_level/list_level").ItemAt(0)->FireClick();
    EXPECT_TRUE(view.Part("com/group_level").IsVisible());
    EXPECT_TRUE(RoadDriver::TextOf("MainLevel", "com/group_level/bar_level/text").starts_with("5/"));

    const std::vector<MainLevelBoxStruct> boxes = MainLevelRules::GetBoxes(1);
    ASSERT_EQ(boxes.size(), 3u);
    const int gold = Held(Gold);
    tab.OnBoxClick(boxes[1], view.Part("cup"));
    EXPECT_TRUE(view.Part("comp_box_reward").IsVisible());
    EXPECT_EQ(Held(Gold), gold);
    tab.OnBoxClick(boxes[0], view.Part("cup"));
    ASSERT_TRUE(game.WaitFor<RewardPopPresenter>());
    const int paid = Held(Gold);
    EXPECT_GT(paid, gold);
    tab.OnBoxClick(boxes[0], view.Part("cup"));
    EXPECT_EQ(Held(Gold), paid);
    EXPECT_EQ(MainLevelRules::GetBoxes(1)[0].State, TaskBoxState::Opened);

    levels.CurrentChapterLevel = 3;
    for (const auto& [page, left, right] : {std::tuple(0, false, true), {1, true, false}, {3, false, false}}) {
        view.UpdateSwitchBtn(page);
        EXPECT_EQ(view.Part("btn_left/reddot").IsVisible(), left) << page;
        EXPECT_EQ(view.Part("btn_right/reddot").IsVisible(), right) << page;
    }
}

TEST(Settlement, AMonthCardsPerkIsMentionedOnce) {
    GameDriver game;
    game.EnterCity();
    SettlementView::VipBenefitFlag() = true;
    for (const bool isMentioned : {true, false}) {
        auto& window = ZaveDedi::UIMgr().ShowWindow<SettlementPresenter>(EBattleState::Lose, CombatType::Main);
        game.Step(0.5s);
        EXPECT_EQ(window.View().Part("lab_vip_lose").IsVisible(), isMentioned);
        EXPECT_FALSE(window.View().Part("lab_vip_win").IsVisible());
        window.Close();
        game.Step(0.5s);
    }
}

TEST(Settlement, AVideoDoublesTheGoldOnce) {
    GameDriver game;
    game.EnterCity();
    ISSDK::Behaviour() = ISSDK::Mood::Reward;
    const int gold = Held(Gold);
    auto& window = ZaveDedi::UIMgr().ShowWindow<SettlementPresenter>(EBattleState::Win, CombatType::Main);
    game.Tap("X_SettlementWin/btn_ad");
    game.Tap("ADWin/btn_submit");
    game.Step(1s);
    EXPECT_EQ(Held(Gold), gold + 600);
    EXPECT_FALSE(window.View().Part("btn_ad").IsEnabled());
}

TEST(Settlement, ChestsComeWithTheFirstBattleAndWithWins) {
    GameDriver game;
    game.EnterCity();
    Player().Lv = 50;
    GetData<LevelData>().UpdateCombatRecords({.PlayerCup = 50});
    for (const EBattleState state : {EBattleState::Lose, EBattleState::Lose, EBattleState::Tie, EBattleState::Win})
        SettlementRules::MainSettlement(state);
    std::vector<int> chests;
    for (const auto& [slot, chest] : TreasureChestManager::Ins().GetChests()) chests.push_back(chest.Cid);
    EXPECT_EQ(chests, (std::vector{1007001, 1001002}));
}

TEST(Settlement, TheChessScoreIsSentAgainAndPaidOnlyThen) {
    GameDriver game;
    game.EnterCity();
    LadderHooks::Ins().ChessSeasonStart = [] { return 1'700'000'000; };
    GetData<ChessData>().UnpaidGames = {SettlementRules::FinishChessGame(EBattleState::Win, 1, 1'700'000'100)};
    const std::string path = "/api/auto_chess/upd";
    game.Server().Misbehave(
        {.What = server::Fault::Kind::Instead, .Path = path, .Times = 1, .Status = 200, .Body = "?"});
    ExpectLog("the reply is no JSON");
    const int gold = Held(Gold);
    ZaveDedi::UIMgr().ShowWindow<SettlementPresenter>(EBattleState::Win, CombatType::AutoChess);
    ASSERT_TRUE(game.WaitFor<NetworkPromptWinPresenter>());
    game.Find<SettlementPresenter>()->ExitXGame();   // a tap just before the prompt covers the button
    game.Step(1s);
    EXPECT_EQ(Held(Gold), gold);
    game.Find<NetworkPromptWinPresenter>()->Close();
    game.WaitUntil([gold] { return Held(Gold) == gold + 300; }, "the reward");
    EXPECT_EQ(RoadDriver::TextOf("Settlement", "title_over_success"), "Place 1");
    EXPECT_EQ(game.Server().Asked(path), 2);
}

TEST(Settlement, LobbyPlacesFollowTheHearts) {
    const struct {
        int PlayerHp;
        std::vector<int> OpponentHp, Places;   // the player's place comes last
    } cases[] = {{3, {2, 2, 0}, {1, 1, 7, 3}}, {0, {1, 4, 0}, {2, 1, 7, 7}}, {1, {0, 0, 0}, {7, 7, 7, 1}}};
    for (const auto& test : cases) {
        std::vector<battle::Opponent> sides(4);
        for (size_t i = 0; i < sides.size(); ++i) {
            sides[i].InsID = int(i);
            sides[i].BattleRank = 7;
            sides[i].HP = i < 3 ? test.OpponentHp[i] : test.PlayerHp;
        }
        EXPECT_EQ(SettlementRules::CalAutoChessRank(sides[3], {&sides[0], &sides[1], &sides[2]}).Values(), test.Places);
    }
}

TEST(HeroAttributes, AddUpLevelBondCollectionAndTechnology) {
    GameDriver game;
    game.EnterCity();
    const std::string uid = HeroSystemManager::Ins().FindHeroDataByCid(Polly)->Uid;
    PeripheryAttrManager& attributes = PeripheryAttrManager::Ins();
    const auto attackIn = [&](CombatType type) {
        attributes.UpdateAttr(uid, 5, type);
        return attributes.GetAttrDict(uid)->Get(Attack);
    };
    GetData<TechnologyData>().HeroSizeValues.Edit().Set(1, {1, {{Attack, 10}}});
    EXPECT_FLOAT_EQ(attackIn(CombatType::AutoChess), 40);
    // Two birds give 4%, and four pirates of level 1 give 0.04% each.
    EXPECT_FLOAT_EQ(attackIn(CombatType::Main), 50 * 1.0416f);
    EXPECT_LT(attributes.GetAttrDict(uid)->size(), 4u) << "defaults are left out";
}
