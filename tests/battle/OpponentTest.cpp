#include "battle/board/AIInterface.h"
#include "battle/board/OpponentSystem.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/XGameConfig.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/ai/BehaviorTree.h"
#include "engine/scene/Scene.h"
#include "framework/ZaveDedi.h"
#include "net/CombatMatchService.h"
#include "support/BattleDriver.h"
#include "support/ScriptedPlayer.h"

#include <gtest/gtest.h>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;

namespace {

constexpr int Polly = 501001, Waddle = 502001, Truffles = 503001, Fang = 505001;
constexpr ECamp Own = ECamp::Player, Enemy = ECamp::Opponent;

// Notes the opponent's emoji in place of the HUD.
struct EmojiWatcher : BattleDisplay, engine::Life {
    explicit EmojiWatcher(BattleDriver& game) { game.Battle().Context.SetDisplay(*this, *this); }
    void SendMainEmoji(ECamp, int emojiId) override { Seen.push_back(emojiId); }

    std::vector<int> Seen;
};

engine::BehaviorTree& TreeOf(const std::string& name) {
    return *engine::Scene::Find(name + "(Clone)")->Get<engine::BehaviorTree>();
}

void Raise(const engine::Args& event) { ZaveDedi::StrEventMgr().Notify(BattleEmoji::EmojiEvent, event); }

OpponentMatchData MatchWith(const std::vector<int>& heroIds, int level) {
    OpponentMatchData match;
    match.uname = "Blackfin";
    match.icon = match.frame = 1;
    for (int heroId : heroIds) match.dress_heros.push_back(std::make_shared<HeroData>(heroId, level));
    return match;
}

}   // namespace

TEST(Duel, AnIdlePlayerLosesByTurnFiveWhileTheOpponentTakesHisTime) {
    BattleDriver game({.IsComputerOn = true});
    ASSERT_EQ(game.Battle().TopPlayerEntity()->AILevel, 1);
    size_t pirates = 0;
    double lastSummon = engine::Clock::Time(), shortestPause = 99;
    while (!game.Battle().IsFinished() && game.Battle().GetCurrTurnNum() <= 5) {
        game.Frame();
        const size_t now = game.Entities().GetHerosByCamp(Enemy).size();
        if (now > pirates && game.Battle().GetCurrTurnNum() == 0)
            shortestPause =
                std::min(shortestPause, engine::Clock::Time() - std::exchange(lastSummon, engine::Clock::Time()));
        pirates = now;
    }
    EXPECT_EQ(game.Battle().BattleState, EBattleState::Lose);
    EXPECT_GE(shortestPause, 0.4);
    EXPECT_LT(shortestPause, 99) << "he summons before the first turn";
    EXPECT_GT(game.Side(Enemy).TotalSliverCoin - game.Side(Enemy).SilverCoin, 160) << "and goes on spending";
    EXPECT_GE(pirates, 3u);
}

TEST(Duel, TheSensiblePlayerBeatsADeckhand) {
    BattleDriver game({.IsComputerOn = true});
    ScriptedPlayer player(PlayStyle::Sensible());
    EXPECT_EQ(PlayInRealTurns(game), EBattleState::Win);
    EXPECT_GT(player.Summons, 10);
    EXPECT_GT(player.Cards, 0);
    const int opponent = game.Battle().TopPlayerDataInsID;
    EXPECT_FALSE(game.Battle().Cards().GetSelectSkillList(opponent).empty()) << "he levels his captain";
    EXPECT_FALSE(game.Battle().Context.PlayerCaptainSkill[opponent].empty()) << "and casts";
    EXPECT_EQ(player.Merges, PlayerManager::Ins().PlayerData().HeroCombineTimes);
}

TEST(Duel, EvenACarelessPlayerWinsHisFirstBattleWithinTwoMinutes) {
    BattleDriver game({.IsComputerOn = true, .ChallengeTimes = 1});
    ScriptedPlayer player(PlayStyle::Careless());
    const double start = engine::Clock::Time();
    EXPECT_EQ(PlayInRealTurns(game), EBattleState::Win);
    EXPECT_LT(engine::Clock::Time() - start, 120);
}

TEST(Opponent, TheLuckPointSetsHowWellHePlays) {
    const struct {
        int Luck, Level;
        double Dithers, IsCareless, Replaces, ReplacesEarly;
    } cases[] = {{3, 1, 0.5, 1, 0, 0}, {4, 2, 0.2, 0.5, 1, 0}, {8, 3, 0, 0, 1, 1}};
    BattleDriver game;
    for (const auto& expected : cases) {
        game.LeaveBattle();
        PlayerManager::Ins().PlayerData().LuckyPoint = expected.Luck;
        game.StartBattle({.IsComputerOn = true});
        EXPECT_EQ(game.Battle().TopPlayerEntity()->AILevel, expected.Level);
        const engine::BehaviorTree& tree = TreeOf("AIOpponent");
        EXPECT_NEAR(tree.Variable("CreateHeroRandomPercent").value(), expected.Dithers, 1e-6);
        EXPECT_NEAR(tree.Variable("CombineHeroRandomPercent").value(), expected.IsCareless, 1e-6);
        EXPECT_EQ(tree.Variable("ChangeHeroPercent"), expected.Replaces);
        EXPECT_EQ(tree.Variable("ChangeHero2Percent"), expected.ReplacesEarly);
    }
}

TEST(Opponent, ANewcomerMeetsAtMostFourOfEachAtLevelOne) {
    const OpponentMatchData veteran = MatchWith({601001, 501001, 502001, 503001, 504001, 505001, 506001, 521001}, 9);
    BattleDriver game({.Match = &veteran, .ChallengeTimes = 1});
    std::string pool;
    for (const auto& hero : game.Battle().Computer().GetAllHeros())
        pool += fmt::format("{}@{} ", hero->CampType(), hero->Lv);
    EXPECT_EQ(pool, "1@1 1@1 1@1 1@1 2@1 3@9 ");

    // Without anybody to copy he gets the usual first crew, and his captain is alive.
    game.LeaveBattle();
    const OpponentMatchData nobody = MatchWith({}, 1);
    game.StartBattle({.Match = &nobody, .ChallengeTimes = 1});
    EXPECT_EQ(game.Battle().Computer().GetAllHeros().size(), 9u);
    EXPECT_EQ(game.Battle().TopPlayerEntity()->Combatant, game.Battle().GetCombatant(Enemy));
    EXPECT_EQ(game.Battle().OpponentHp(), game.Battle().PlayerHp());
}

TEST(Opponent, UploadedAttributesReplaceTheComputedOnes) {
    OpponentMatchData match = MatchWith({Polly, Waddle, 521001}, 5);
    match.match_attr = R"({"501001": {"17": 777, "3": 100}})";
    BattleDriver game({.Match = &match});
    EXPECT_NEAR(game.Place(Enemy, 0, Polly).GetAttValueF(AttrType::BasicAtk), 777, 0.01);
    EXPECT_GT(game.Place(Enemy, 1, Waddle).GetAttValue(AttrType::BasicAtk),
              game.Place(Own, 1, Waddle).GetAttValue(AttrType::BasicAtk));
    EXPECT_TRUE(game.Battle().GetCaptainEntity(Enemy)) << "he is given a captain";
}

TEST(Opponent, OneWithoutSeaMonstersIsGivenSome) {
    const OpponentMatchData match = MatchWith({Polly, 601001}, 5);
    const BattleSetup setups[] = {
        {.Match = &match}, {.Match = &match, .ChallengeTimes = 1}, {.Match = &match, .LobbyOpponents = 2}};
    BattleDriver game({.Crew = {{Polly, 601001}}});
    for (const BattleSetup& setup : setups) {
        game.LeaveBattle();
        game.StartBattle(setup);
        game.StartTurn();
        EXPECT_FALSE(game.Entities().GetMonstersByCamp(Enemy).empty());
        EXPECT_TRUE(game.Entities().GetMonstersByCamp(Own).empty());
    }
}

TEST(Opponent, BuysALevelOnlyWithinHisShareAndGrowsCautiousNearTheEnd) {
    BattleDriver game;
    AIInterface ai(Enemy, game.Battle());
    OpponentSystem& computer = game.Battle().Computer();
    PlayerEntity& side = game.Side(Enemy);
    const int enough = int(float(side.GetCaptainNextLvPrice()) / computer.CaptainUpgradeRate()) + 1;
    side.SilverCoin = enough - 2;
    EXPECT_FALSE(ai.CheckUpgradeCaptain());
    side.SilverCoin = enough;
    EXPECT_TRUE(ai.CheckUpgradeCaptain());

    ai.UpgradeCaptain();
    EXPECT_EQ(side.CaptainLevel, 2);
    EXPECT_EQ(game.Battle().Cards().GetSelectSkillList(side.Combatant->InsID).size(), 1u);

    computer.UpdateCaptainRate(true);
    EXPECT_GT(computer.CaptainUpgradeRate(), 0.4f);
    side.Combatant->HP = 2;
    computer.UpdateCaptainRate(false);
    EXPECT_EQ(computer.CaptainUpgradeRate(), 0.4f);
}

TEST(Opponent, ReplacesOnlyInAGroupThatIsUnlikelyToPair) {
    BattleDriver game;
    AIInterface ai(Enemy, game.Battle());
    game.Side(Enemy).SilverCoin = 100;
    for (auto [cell, hero] : {std::pair(203, Polly), {3, Waddle}, {-197, Truffles}, {-3, Polly}})
        game.Place(Enemy, cell, hero, 3);
    EXPECT_FALSE(ai.CheckChangeHeroConditionOfNotFull());

    const EntityRef fang = game.Place(Enemy, -199, Fang, 3);
    fang->AttrComponent->SetValue(AttrType::Lock, {.Add = 1});
    EXPECT_FALSE(ai.CheckChangeHeroConditionOfNotFull());
    fang->AttrComponent->SetValue(AttrType::Lock, {.Add = -1});
    EXPECT_TRUE(ai.CheckChangeHeroConditionOfNotFull());
    EXPECT_FALSE(ai.CheckChangeHeroConditionOfFull());
    EXPECT_FALSE(ai.CheckBlockCreateTower()->IsFull());
    EXPECT_TRUE(ai.GetCanChangeBlocks(std::vector{2}).empty());
    EXPECT_EQ(ai.GetCanChangeBlocks({}).size(), 1u);

    ai.ChangeHeroOfNotFull();
    EXPECT_FALSE(fang) << "he stood on the best cell";
    EXPECT_EQ(game.Cell(Enemy, -199).HeroEntity->CurStar, 3);
    EXPECT_EQ(game.Side(Enemy).SilverCoin, 100 - game.Battle().GetReplacePrice(3));
}

TEST(Opponent, ShowsTheEmojiOfATurnsEndWhenHeWakesAndKeepsToItsLimit) {
    BattleDriver game({.IsComputerOn = true});
    EmojiWatcher emoji(game);
    TreeOf("AIOpponent").SetTree(nullptr);
    const auto fallBehind = [&] {
        Raise({XGameConfig::EmojiEvent::HpDif, 3});
        TreeOf("AIInteract").SetVariable("SurrenderRate", 0);
    };

    BattleHooks::Ins().CheckGuideCombatComplete = [] { return false; };
    fallBehind();
    BattleHooks::Ins().CheckGuideCombatComplete = [] { return true; };
    Raise({XGameConfig::EmojiEvent::HpDif, 2});
    EXPECT_EQ(TreeOf("AIInteract").Variable("EmojiIndex"), 0) << "not in the tutorial, and not so soon";

    ASSERT_FALSE(TreeOf("AIInteract").IsRunning());
    fallBehind();
    game.Step(5s);
    EXPECT_EQ(emoji.Seen.size(), 1u);
    for (int times = 0; times < 3; ++times) {
        fallBehind();
        game.Step(1200ms);
    }
    EXPECT_EQ(emoji.Seen.size(), 2u);
}

TEST(Opponent, SometimesGivesUpWhenFarBehind) {
    BattleDriver game({.IsComputerOn = true});
    Raise({XGameConfig::EmojiEvent::HpDif, 3});
    EXPECT_NEAR(TreeOf("AIInteract").Variable("SurrenderRate").value(), 0.1, 1e-6);
    TreeOf("AIInteract").SetVariable("SurrenderRate", 1);
    game.WaitUntil([&] { return game.Battle().IsFinished(); }, "his surrender");
    EXPECT_EQ(game.Battle().BattleState, EBattleState::Win);
}
