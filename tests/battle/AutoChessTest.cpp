// Auto-chess from its first pairing to its settlement.
#include "app/MainScene.h"
#include "battle/XScene.h"
#include "battle/board/AutoOpponentSystem.h"
#include "battle/board/HeroOperateSystem.h"
#include "battle/board/SkillListDefine.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/flow/AutoBattleManager.h"
#include "battle/flow/AutoChessBattle.h"
#include "battle/flow/LobbyPairing.h"
#include "battle/view/StatisticsWindow.h"
#include "battle/view/XEmojiWindow.h"
#include "battle/view/XMainWindow.h"
#include "data/blocks/ChessData.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/audio/Audio.h"
#include "engine/diagnostics/Counts.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "features/ladder/LadderHooks.h"
#include "features/level/SettlementWindow.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/WindowKit.h"
#include "framework/window/NetworkPromptWindow.h"
#include "net/ChessService.h"
#include "net/CombatMatchService.h"
#include "net/MatchDataManager.h"
#include "net/ServiceManager.h"
#include "support/BattleDriver.h"
#include "support/ExpectLog.h"
#include "support/RoadDriver.h"
#include "tables/AutoChessRankCfg.h"
#include "tables/HeroCfg.h"
#include "tables/SkillListCfg.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;
using engine::UiComponent;
using Trouble = server::Fault::Kind;

namespace {

constexpr int Polly = 501001, Truffles = 503001, Hoot = 504001, HootsBuff = 50401, Whetstone = 1;
constexpr int64_t Season = 1'700'000'000;
const std::string ScorePath = "/api/auto_chess/upd";

BattleSetup Against(int opponents, uint64_t seed = 1) {
    return {.Seed = seed, .IsComputerOn = true, .LobbyOpponents = opponents};
}

int PointsOf(int place) { return GetRow<AutoChessRankCfg>(1).WinTrophy[size_t(place - 1)]; }

class Lobby : public BattleDriver {
public:
    explicit Lobby(const BattleSetup& setup) : BattleDriver(setup) {
        LadderHooks::Ins().ChessSeasonStart = [] { return Season; };
    }

    AutoBattleManager& Manager() const { return static_cast<AutoBattleManager&>(Battle().Manager); }
    std::vector<Opponent*> Opponents() const { return Manager().Opponents.GetOpponents(); }
    AutoChessBattle& SideBattle() const { return *Manager().Battles()[0]; }
    static XMainView& Hud() { return Find<XMainPresenter>()->View(); }
    static UiComponent& Slot(int insID) {
        return Hud().Part<UiComponent>("list_chess_avatar/n" + std::to_string(insID % LocalPlayerInsID / 11));
    }

    // A crew that holds every wave, and whose own waves nobody holds.
    void ArmThePlayer() {
        for (BattleBlock* cell : Battle().GetMapSystem()->GetSortAtkBlock(ECamp::Player))
            Battle().GetHeroOperateSystem()->PlaceHero(*cell, {.Star = 5});
    }

    void AwaitNextOpponent() {
        WaitUntil([this] { return !Manager().IsChangingOpponent(); }, "the next opponent");
    }

    // A turn in which all monsters die at once, so that only the side battles cost hearts.
    void PlayQuickTurn() {
        StartTurn();
        Frame();
        for (ECamp camp : {ECamp::Player, ECamp::Opponent}) Entities().SetCampAllMonsterDead(camp);
        FinishTurn();
        AwaitNextOpponent();
    }

    void PlayOut() {
        for (int turn = 0; turn < 30 && !Battle().IsFinished(); ++turn) {
            AwaitNextOpponent();
            ExpectEverybodyInHisPlace();
            PlayTurn();
        }
        ASSERT_TRUE(Battle().IsFinished());
    }

    // Each hero of a side that fights stands on his own cell of that battle, and only the shown battle's can be seen.
    void ExpectEverybodyInHisPlace() const {
        std::vector<Opponent*> sides = Opponents();
        sides.push_back(&Manager().PlayerData);
        int idle = 0;
        for (const Opponent* side : sides) {
            SCOPED_TRACE(side->InsID);
            const BaseBattle* battle = Manager().GetBattle(side->InsID);
            idle += side->State() && !battle;
            const bool isShown = battle == &Battle();
            EXPECT_EQ(Entities().FindCaptain(side->InsID)->EntityObj->Shown(), isShown);
            for (const auto& [id, hero] : Entities().GetHeros(side->InsID)) {
                EXPECT_EQ(hero->EntityObj->Shown(), isShown);
                if (!battle) continue;
                ASSERT_EQ(hero->Battle, battle);
                EXPECT_EQ(battle->GetInsID(hero->Camp), side->InsID);
                EXPECT_EQ(hero->GetBlock()->HeroEntity, hero);
            }
        }
        EXPECT_LE(idle, 1 - int(Opponents().size()) % 2);
    }

    // Waits for the settlement to pay, and checks the place and its points here and on the server.
    void ExpectPlace(int place) {
        const auto isPaid = [] {
            return Find<SettlementPresenter>() &&
                   RoadDriver::TextOf("Settlement", "title_cup_success").starts_with('+');
        };
        ASSERT_TRUE(WaitUntil(isPaid, "the rewards"));
        EXPECT_EQ(RoadDriver::TextOf("Settlement", "title_over_success"), "Place " + std::to_string(place));
        const bool isUpperHalf = place <= (int(Opponents().size()) + 1) / 2;
        EXPECT_EQ(std::ranges::count(engine::Audio::Played(), "Sound/M_Victory"), isUpperHalf);
        EXPECT_EQ(GetData<PlayerDB>().AutoChessCupNum, PointsOf(place));
        EXPECT_EQ(GetData<ChessData>().TotalPoint, PointsOf(place));
        EXPECT_EQ(PointsOnServer(), PointsOf(place));
    }

    static int RunningSideTrees() {
        int count = 0;
        for (const engine::Node& node : engine::Scene::Find("XRoot")->Children())
            count += node.Name().starts_with("AutoAIOpponent");
        return count;
    }

private:
    static engine::Task<> AskPoints(std::optional<int64_t>* points) {
        const ChessService::RankList boards =
            co_await ServiceManager::Ins().GetService<ChessService>()->GetRankList(Season);
        *points = boards.rank_value;
    }

    int64_t PointsOnServer() {
        std::optional<int64_t> points;
        const engine::Task<> request = AskPoints(&points);
        WaitUntil([&] { return points.has_value(); }, "the boards");
        return points.value_or(-1);
    }
};

}   // namespace

TEST(AutoChess, AGameOfEightIsPlayedToFirstPlace) {
    Lobby game(Against(7));
    EXPECT_EQ(game.Manager().Battles().size(), 3u);
    const int luck = GetData<PlayerDB>().LuckyPoint;
    game.ArmThePlayer();
    game.PlayOut();
    game.ExpectPlace(1);

    std::set<int> places;
    for (const Opponent* opponent : game.Opponents()) places.insert(opponent->BattleRank);
    EXPECT_EQ(places, (std::set{2, 3, 4, 5, 6, 7, 8}));
    EXPECT_EQ(GetData<PlayerDB>().CompleteTimes, 1);
    EXPECT_EQ(GetData<PlayerDB>().CupNum + GetData<PlayerDB>().CupAddNum, 0);
    EXPECT_EQ(GetData<PlayerDB>().LuckyPoint, luck) << "the ladder's opponents stay as they are";
    EXPECT_EQ(game.Server().Asked(ScorePath), 1);
    EXPECT_EQ(Lobby::RunningSideTrees(), 0);
}

TEST(AutoChess, AnIdlePlayerIsKnockedOutAndPaidWithSavingOn) {
    Lobby game(Against(7));
    LadderHooks::Ins().ChessSeasonStart = [] {
        // The settlement asks for this before it pays. Leaving the battle turns saving on and clears the match.
        EXPECT_FALSE(MatchDataManager::Ins().OpponentDataList);
        return Season;
    };
    game.PlayOut();
    EXPECT_EQ(game.Battle().GetCurrTurnNum(), 4);
    game.ExpectPlace(1 + int(std::ranges::count_if(game.Opponents(), &Opponent::State)));
    EXPECT_EQ(engine::Clock::TimeScale(), 0);
    EXPECT_EQ(Lobby::Slot(LocalPlayerInsID).GetController("isDie").Index(), 1);
}

TEST(AutoChess, WhoGivesUpComesBehindAllWhoStand) {
    Lobby game(Against(7));
    std::vector<Opponent*> idle = game.Opponents();
    std::erase(idle, game.Battle().GetCombatant(ECamp::Opponent));
    idle[2]->HP = idle[5]->HP = 0;
    game.Tap("X_MainView/btn_surrender");
    game.Tap("X_SurrenderWin/btn_surrender");
    game.ExpectPlace(6);
    EXPECT_EQ(GetData<PlayerDB>().CompleteTimes, 0);
    game.Tap("X_SettlementWin/btn_exit");
    game.WaitUntil([] { return ZaveDedi::SceneMgr().GetCurScene<MainScene>() != nullptr; }, "the city");
}

TEST(AutoChess, TheStatisticsShowItsPointsNotTheTrophies) {
    Lobby game(Against(1));
    GetData<PlayerDB>().CupNum = 777;
    game.Manager().PlayerData.Cup = 40;
    ShowWindow<StatisticsPresenter>();
    game.Step(100ms);
    EXPECT_EQ(RoadDriver::TextOf("Statistics", "action/com_side/text_cup"), "40");
}

class SmallLobby : public testing::TestWithParam<int> {};

TEST_P(SmallLobby, IsPlayedToItsEnd) {
    const int count = GetParam();
    Lobby game(Against(count, uint64_t(count)));
    ASSERT_EQ(int(game.Opponents().size()), count);
    for (Opponent* opponent : game.Opponents()) {
        EXPECT_EQ(game.Entities().GetPlayerEntityByInsID(opponent->InsID)->TotalSliverCoin, 80);
        opponent->HP = 2;
    }
    game.ArmThePlayer();
    game.PlayOut();
    game.ExpectPlace(1);
}

INSTANTIATE_TEST_SUITE_P(AutoChess, SmallLobby, testing::Values(1, 2, 3, 6));

TEST(AutoChess, TheLobbyHoldsOneToSevenOpponents) {
    Lobby game(Against(9));
    EXPECT_EQ(game.Opponents().size(), 7u);
    game.LeaveBattle();

    ExpectLog("the lobby has no opponents");
    MatchDataManager::Ins().OpponentDataList.emplace();
    ZaveDedi::SceneMgr().LoadScene<XScene>({CombatType::AutoChess});
    game.WaitUntil([] { return ZaveDedi::SceneMgr().GetCurScene<XScene>() != nullptr; }, "the battle's scene");
    game.WaitUntil([&] { return ZaveDedi::SceneMgr().GetCurScene<MainScene>() && game.IsInCity(); }, "the city");
}

TEST(AutoChess, ThePlayerAlwaysGetsAPartnerAndRarelyARecentOne) {
    engine::Loop run(engine::Loop::Time::Virtual);
    for (size_t size = 2; size <= 8; ++size) {
        SCOPED_TRACE(size);
        std::vector<Opponent> sides(size);
        std::vector<Opponent*> others;
        for (size_t i = 0; i < size; ++i) sides[i].InsID = int(i);
        for (size_t i = 1; i < size; ++i) others.push_back(&sides[i]);
        int rematches = 0;
        constexpr int turns = 300;
        for (int turn = 0; turn < turns; ++turn) {
            std::set<int> paired;
            for (const auto& [first, second] : DrawLobbyPairs(sides[0], others)) {
                paired.insert({first->InsID, second->InsID});
                rematches += first->GetMatchInsID(1) == std::vector{second->InsID};
                first->InsertMatchInsID(0, second->InsID);
                second->InsertMatchInsID(0, first->InsID);
            }
            ASSERT_EQ(paired.size(), size / 2 * 2);
            ASSERT_TRUE(paired.contains(0));
        }
        // Blind draws would repeat about one fight in every second turn.
        EXPECT_TRUE(size < 4 || rematches < turns / 3) << rematches;
    }
}

TEST(AutoChess, ASideBattleBuildsForFifteenSecondsAndThenCostsItsLoserAHeart) {
    Lobby game(Against(3));
    AutoChessBattle& side = game.SideBattle();
    EXPECT_EQ(Lobby::RunningSideTrees(), 2);
    MonsterEntity& blocker = game.Send(ECamp::Opponent, 5210011, 1000, 0);   // no turn starts while it is there
    game.Step(14s);
    EXPECT_TRUE(side.InBattle());
    game.Step(1.5s);
    EXPECT_TRUE(side.IsFinished());
    EXPECT_EQ(Lobby::RunningSideTrees(), 0);
    const int earned = side.GetPlayerEntity(ECamp::Player)->TotalSliverCoin;
    EXPECT_GT(earned, 80);
    for (ECamp camp : {ECamp::Player, ECamp::Opponent})
        EXPECT_FALSE(game.Entities().GetHeros(side.GetInsID(camp)).empty());
    game.Step(16s);
    EXPECT_EQ(side.GetPlayerEntity(ECamp::Player)->TotalSliverCoin, earned);

    const bool hasBottomWon = side.GetBattleResult().BattleResult == EBattleResultType::PlayerWin;
    const Opponent& winner = *side.GetCombatant(hasBottomWon ? ECamp::Player : ECamp::Opponent);
    const Opponent& loser = *side.GetCombatant(hasBottomWon ? ECamp::Opponent : ECamp::Player);
    blocker.SetDead();
    game.PlayQuickTurn();
    EXPECT_EQ(winner.HP, 4);
    EXPECT_EQ(loser.HP, 3);
    EXPECT_EQ(Lobby::RunningSideTrees(), 2);
}

TEST(AutoChess, AnOpponentWithoutKnownHeroesIsGivenACrew) {
    OpponentMatchData match;
    match.dress_heros = {std::make_shared<HeroData>(999999, 1)};
    Lobby game({.Match = &match, .LobbyOpponents = 2});
    for (const Opponent* opponent : game.Opponents()) {
        EXPECT_EQ(opponent->GetHeroDataByCampType(HeroCamp::Pirate).size(), 4u);
        EXPECT_EQ(opponent->GetHeroDataByCampType(HeroCamp::SeaMonster).size(), 4u);
        EXPECT_EQ(opponent->GetHeroDataByCampType(HeroCamp::Captain).size(), 1u);
    }
}

TEST(AutoChess, AHiddenSideMergesAllItsPairsAndKeepsItsCardsAndPassivesToItself) {
    constexpr int raccoon = 509001;
    BattleSetup setup = Against(3);
    setup.OpponentCrew = {{Polly, 521001, 601001}};
    Lobby game(setup);
    AutoChessBattle& side = game.SideBattle();
    HeroOperateSystemBase& operations = *side.GetHeroOperateSystem();
    const std::vector<BattleBlock*>& cells = side.GetMapSystem()->GetSortAtkBlock(ECamp::Player);
    HeroEntity& own = game.Place(ECamp::Player, 0, Truffles);
    const float ownAttack = own.GetAttValueF(AttrType::BasicAtk);

    for (size_t i = 0; i < 5; ++i) operations.PlaceHero(*cells[i], {});
    operations.OpponentHeroCombine(ECamp::Player, false);
    std::multiset<int> stars;
    for (const auto& [id, hero] : game.Entities().GetHeros(side.BottomPlayerDataInsID)) stars.insert(hero->CurStar);
    EXPECT_EQ(stars, (std::multiset{1, 3}));
    EXPECT_EQ(GetData<PlayerDB>().HeroCombineTimes, 0);

    HeroEntity& hidden = *game.Entities().GetHeros(side.BottomPlayerDataInsID).begin()->Value;
    const float hiddenAttack = hidden.GetAttValueF(AttrType::BasicAtk);
    side.Cards().SelectSkillList(Whetstone, side.BottomPlayerDataInsID);
    EXPECT_GT(hidden.GetAttValueF(AttrType::BasicAtk), hiddenAttack);
    EXPECT_EQ(own.GetAttValueF(AttrType::BasicAtk), ownAttack);

    // On a sentinel cell the raccoon speeds up his own crew.
    side.GetHeros(ECamp::Player)->push_back(std::make_shared<HeroData>(raccoon, 1));
    cells.back()->InitSentinel();
    ASSERT_TRUE(operations.PlaceHero(*cells.back(), {.HeroId = raccoon}));
    EXPECT_EQ(hidden.BuffComponent->CountBuffs(50901), 1);
    EXPECT_EQ(own.BuffComponent->CountBuffs(50901), 0);
}

TEST(AutoChess, NoCardOfAHiddenSideReachesTheShownBattle) {
    Lobby game({.LobbyOpponents = 3});
    std::vector<EntityRef> shown;
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        shown.push_back(game.Place(camp, 0, Truffles));
        shown.push_back(game.Send(camp, 5220011, 1000, 0));
        shown[shown.size() - 2]->SkillComponent->SetAIActive(false);
    }
    const auto state = [&] {
        std::vector<float> values;
        for (const EntityRef& entity : shown) {
            if (!entity) continue;
            for (const AttributeValue& value : entity->AttrComponent->AttrSet.Attrs())
                values.push_back(value.CurValue());
        }
        for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
            const PlayerEntity& side = game.Side(camp);
            const int insID = game.Battle().GetInsID(camp);
            for (int value :
                 {side.SilverCoin, side.ImmuneTimes, side.MoreSelect, side.GetCaptainNextLvPrice(),
                  int(game.Entities().GetHeros(insID).size()), side.Battle->Cards().GetDamageAddition(insID)})
                values.push_back(float(value));
            for (const auto& hero : *game.Battle().GetHeros(camp)) values.push_back(float(hero->Cid));
        }
        return values;
    };
    game.Step(1s);
    const std::vector<float> before = state();
    AutoChessBattle& side = game.SideBattle();
    for (const SkillListCfg& card : AllRows<SkillListCfg>()) {
        if (card.SkillType != int(ESkillListType::BattleCaptain)) continue;
        for (ECamp camp : {ECamp::Player, ECamp::Opponent}) side.Cards().SelectSkillList(card.ID, side.GetInsID(camp));
        game.Step(250ms);
        ASSERT_EQ(state(), before) << "card " << card.ID;
    }
}

TEST(AutoChess, MergesAndDropsOfTheLastMomentAreNotLost) {
    Lobby game({.LobbyOpponents = 3});
    const auto starsOf = [&](int insID) {
        std::multiset<int> stars;
        for (const auto& [id, hero] : game.Entities().GetHeros(insID)) stars.insert(hero->CurStar);
        return stars;
    };
    const int shown = game.Battle().TopPlayerDataInsID, hidden = game.SideBattle().TopPlayerDataInsID;
    for (int cell : {0, 1}) game.Place(ECamp::Opponent, cell, Polly);
    game.Battle().GetHeroOperateSystem()->OpponentHeroCombine(ECamp::Opponent, false);
    game.Battle().GetHeroOperateSystem()->RandomHero(ECamp::Opponent, 2, 2, 4);
    game.Manager().StopEachRoundOfBattle();
    EXPECT_EQ(starsOf(shown), (std::multiset{2, 4, 4}));

    game.SideBattle().GetHeroOperateSystem()->RandomHero(ECamp::Opponent, 2, 2, 5);
    game.SideBattle().DestoryBattle();
    EXPECT_EQ(starsOf(hidden).count(5), 2u);
    game.AwaitNextOpponent();
    game.ExpectEverybodyInHisPlace();
}

TEST(AutoChess, NoPirateOfASideBattleShowsAnything) {
    Lobby game({.LobbyOpponents = 3});
    const auto countShown = [] {
        int count = 0;
        for (const char* name : {"EffectRoot", "DamageRoot(Clone)", "AtkSpeed(Clone)", "CritRate(Clone)"})
            if (const engine::Node* root = engine::Scene::Find(name))
                count += int(root->AllBelow<engine::Renderer>().size());
        return count;
    };
    AutoChessBattle& side = game.SideBattle();
    const std::vector<BattleBlock*>& cells = side.GetMapSystem()->GetSortAtkBlock(ECamp::Player);
    game.Step(2s);
    const int before = countShown();
    for (const HeroCfg& pirate : AllRows<HeroCfg>()) {
        if (pirate.CampType != HeroCamp::Pirate || pirate.IsShow != 1) continue;
        side.GetHeros(ECamp::Player)->push_back(std::make_shared<HeroData>(pirate.ID, 1));
        side.GetHeros(ECamp::Player)->back()->LeaderSkillActive = true;
        cells.back()->InitSentinel();
        side.GetHeroOperateSystem()->HeroReplace(ECamp::Player, *cells.back());
        ASSERT_TRUE(side.GetHeroOperateSystem()->PlaceHero(*cells.back(), {.Star = 5, .HeroId = pirate.ID}));
        game.Step(100ms);
        ASSERT_EQ(countShown(), before) << pirate.ID;
    }
}

TEST(AutoChess, ACrewComesBackWithItsCellBuffsAndItsOwnMonsters) {
    BattleSetup setup = Against(3);
    setup.OpponentCrew = {{Hoot, Truffles, 521001, 601001}};
    Lobby game(setup);
    for (Opponent* opponent : game.Opponents()) opponent->HP = opponent->MaxHP = 99;
    for (int turn = 0; turn < 5; ++turn) {
        game.PlayQuickTurn();
        TileBlocks& board = game.Battle().GetMapSystem()->GetTileBlocksByCamp(ECamp::Opponent);
        for (const BattleBlock* cell : board.GetAllBlock()) {
            if (!cell->HeroEntity) continue;
            const auto holdsHoot = [](const BattleBlock* other) {
                return other->HeroEntity && other->HeroEntity->ID == Hoot;
            };
            const BuffComponent& buffs = *cell->HeroEntity->BuffComponent;
            EXPECT_EQ(buffs.CountBuffs(HootsBuff) + buffs.CountBuffs(HootsBuff + 1),
                      int(std::ranges::any_of(board.GetAroundBlocks(cell->Coordinate), holdsHoot)));
        }
        game.StartTurn();
        for (int quality = 0; quality < 5; ++quality) {
            const HeroEntity* model = game.Battle().GetHeroTemplate(ECamp::Opponent, 521001, quality);
            EXPECT_TRUE(!model || model->OwnerInsID == game.Battle().TopPlayerDataInsID);
        }
    }
}

TEST(AutoChess, EachOpponentHasLookoutCellsOfHisOwn) {
    constexpr int mask = 509001, watch = 50901;
    BattleSetup setup = Against(3);
    setup.OpponentCrew = {{mask, Truffles, 521001, 601001}};
    Lobby game(setup);
    for (Opponent* opponent : game.Opponents()) opponent->HP = opponent->MaxHP = 99;
    std::set<std::set<int>> choices;
    int watches = 0;
    for (int turn = 0; turn < 8; ++turn) {
        game.PlayQuickTurn();
        std::set<int> lookouts;
        bool isManned = false;
        const std::vector<BattleBlock*>& cells = game.Battle().GetMapSystem()->GetSortAtkBlock(ECamp::Opponent);
        for (const BattleBlock* cell : cells) {
            if (!cell->IsSentinel) continue;
            lookouts.insert(cell->Index);
            isManned |= cell->HeroEntity && cell->HeroEntity->ID == mask;
        }
        EXPECT_EQ(lookouts.size(), 4u);
        choices.insert(lookouts);
        watches += isManned;
        for (const BattleBlock* cell : cells) {
            if (!cell->HeroEntity) continue;
            EXPECT_EQ(cell->HeroEntity->BuffComponent->CountBuffs(watch) > 0, isManned);
        }
    }
    EXPECT_GT(choices.size(), 6u);
    EXPECT_GT(watches, 0);
    EXPECT_LT(watches, 8);
}

TEST(AutoChess, TheLobbyShowsHeartsStandingsTheGhostAndEachCrew) {
    Lobby game(Against(3));
    const int first = game.Battle().TopPlayerDataInsID;
    for (const Opponent* opponent : game.Opponents()) {
        EXPECT_EQ(Lobby::Slot(opponent->InsID).GetController("IsIng").Index(), opponent->InsID == first);
        EXPECT_EQ(Lobby::Slot(opponent->InsID).Get("text_name").Title(), opponent->Uname);
    }
    EXPECT_FALSE(Lobby::Hud().Part("list_chess_avatar/n4").IsVisible());

    // The side battle has no result yet, so its top side loses.
    Opponent& out = *game.SideBattle().GetCombatant(ECamp::Opponent);
    out.HP = 1;
    game.Manager().PlayerData.HP = 2;
    game.PlayQuickTurn();
    EXPECT_EQ(out.BattleRank, 4);
    EXPECT_TRUE(game.Manager().GetBattle(out.InsID)) << "his ghost fights on";
    EXPECT_EQ(Lobby::Slot(out.InsID).GetController("isDie").Index(), 1);
    EXPECT_FLOAT_EQ(Lobby::Slot(LocalPlayerInsID).Get<engine::Loader>("bar_value").Amount(), 0.5f);
    EXPECT_EQ(game.Manager().GetPlayerIndexWithInsID(LocalPlayerInsID), 2);
    EXPECT_EQ(game.Manager().GetPlayerIndexWithInsID(12), -1);
    EXPECT_LT(Lobby::Slot(first).X(), Lobby::Slot(LocalPlayerInsID).X());
    EXPECT_LT(Lobby::Slot(LocalPlayerInsID).X(), Lobby::Slot(out.InsID).X());

    const Opponent& other = *game.Opponents()[1];
    game.Tap("X_MainView/list_chess_avatar/n2");
    auto& card = Lobby::Hud().Part<UiComponent>("com_array_player");
    EXPECT_TRUE(card.IsVisible());
    EXPECT_EQ(card.Title(), other.Uname);
    EXPECT_NEAR(card.X() + card.Get("arrow").X() + 20, Lobby::Hud().Lobby().GetChessAvatorPos(other.InsID)->x, 1);

    auto& emoji = *game.Find<XEmojiPresenter>();
    UiComponent& bubbles = *emoji.View().Content();
    const int before = bubbles.ChildCount();
    emoji.SendAutoChessEmoji(12, 1);
    emoji.SendAutoChessEmoji(LocalPlayerInsID, 1);
    ASSERT_EQ(bubbles.ChildCount(), before + 1);
    const engine::UiObject &bubble = *bubbles.ChildAt(before), &slot = Lobby::Slot(LocalPlayerInsID);
    EXPECT_NEAR(bubble.X() + bubble.Width() * bubble.PivotX(), slot.X() + slot.Width() / 2, 1);
}

struct ScoreMishap {
    std::string Name;
    server::Fault Fault;
    std::string Error = "";   // with one, the player is asked to try again
};

void PrintTo(const ScoreMishap& mishap, std::ostream* out) { *out << mishap.Name; }

class ScoreReport : public testing::TestWithParam<ScoreMishap> {};

TEST_P(ScoreReport, CountsOnce) {
    auto [name, fault, error] = GetParam();
    Lobby game(Against(1));
    fault.Path = ScorePath;
    game.Server().Misbehave(fault);
    game.Battle().Surrender(ECamp::Player);
    if (!error.empty()) {
        ExpectLog(error);
        ASSERT_TRUE(game.WaitFor<NetworkPromptWinPresenter>());
        EXPECT_EQ(GetData<ChessData>().TotalPoint, 0);
        game.Server().Behave();
        game.Tap("NetworkPromptWin/ActMain/btn_submit");
    }
    game.ExpectPlace(2);
    EXPECT_EQ(game.Server().Asked(ScorePath) > 1, fault.What != Trouble::Late);
}

INSTANTIATE_TEST_SUITE_P(
    AutoChess, ScoreReport,
    testing::Values(ScoreMishap{"Silent", {.What = Trouble::Silent, .Times = 1}},
                    ScoreMishap{"Slow", {.What = Trouble::Late, .LateMs = 300}},
                    ScoreMishap{"CutOff", {.What = Trouble::CutOff}, "with 1 bytes"},
                    ScoreMishap{"Wrong", {.What = Trouble::Instead, .Status = 200, .Body = "?"}, "no JSON"}),
    [](const auto& each) { return each.param.Name; });

TEST(AutoChess, AVipUseDoublesOnlyPointsThatWereWon) {
    Lobby game(Against(7));
    PlayerDB& player = GetData<PlayerDB>();
    player.ChessVipCount = 3;
    game.Battle().Surrender(ECamp::Player);
    game.ExpectPlace(8);
    EXPECT_EQ(player.ChessVipCount, 3);

    game.LeaveBattle();
    game.StartBattle(Against(2));
    game.Battle().Surrender(ECamp::Player);
    game.WaitUntil([&] { return player.AutoChessCupNum == 2 * PointsOf(3); }, "the points");
    EXPECT_EQ(player.ChessVipCount, 2);
}

// R7_CHESS_GAMES=20 plays a longer series.
TEST(AutoChess, GamesInARowLeaveNothingBehind) {
    const char* wanted = std::getenv("R7_CHESS_GAMES");
    const int games = wanted ? std::atoi(wanted) : 5;
    Lobby game(Against(7));
    std::map<std::string, int> afterTheFirst;
    for (int number = 1; number <= games; ++number) {
        // Each is cut short at another moment of the change of opponents, and every second one without having ended.
        game.Step(3s);
        if (number == 1) game.PlayTurn();
        game.AwaitNextOpponent();
        game.PlayTurn();
        game.Step(number % 6 * 700ms);
        if (number % 2 == 1) {
            game.Battle().Surrender(ECamp::Player);
            game.WaitFor<SettlementPresenter>();
            game.Step(2s);
        }
        game.LeaveBattle();
        game.Step(6s);
        if (number == 1) afterTheFirst = engine::Counts();
        ASSERT_EQ(engine::Counts(), afterTheFirst) << "after game " << number;
        if (number < games) game.StartBattle(Against(8 - number % 7, uint64_t(number) + 1));
    }
}
