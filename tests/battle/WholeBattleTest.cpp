// What must hold for battles as a whole, with both sides playing.
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "engine/app/Screen.h"
#include "engine/diagnostics/Counts.h"
#include "net/CombatMatchService.h"
#include "support/Duel.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;

namespace {

// Floats are written exactly, so that the smallest difference shows.
std::string StateOf(const BattleDriver& game) {
    // Each camp gets its own line, the player's first. Heroes and monsters are written in the
    // order in which the entity manager yields them, so two states already differ if that order
    // does.
    std::string state;
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        const int damage = HeroStatisticsManager::Ins()->GetStatisticsData(camp == ECamp::Player).TotalDamage;
        state += fmt::format("{}: {} hearts, {} silver, {} damage;", camp, game.Battle().GetCombatant(camp)->HP,
                             game.Side(camp).SilverCoin, damage);
        for (const auto& [insID, hero] : game.Entities().GetHerosByCamp(camp))
            state += fmt::format(" {}*{}@{}", hero->ID, hero->CurStar, hero->BlockIndex);
        for (const MonsterEntity* monster : game.Entities().GetMonstersByCamp(camp))
            state += fmt::format(" {}:{}@{},{}", monster->ID, monster->GetAttValueF(AttrType::HP),
                                 monster->Position().x, monster->Position().y);
        state += '\n';
    }
    return state;
}

// Both sides act by themselves, so two battles set up here differ in their seed alone. Any other
// difference must come from something left over.
BattleSetup BothPlay(uint64_t seed) { return {.Seed = seed, .IsComputerOn = true, .IsPlayerScripted = true}; }

std::vector<std::string> PlayAMinute(BattleDriver& game, bool isDrawn) {
    if (isDrawn) engine::Screen::SetResolution(135, 240);
    std::vector<std::string> states;
    for (int second = 0; second < 60; ++second) {
        game.Step(1s);
        // The picture is thrown away. It is made before the state is read, so if drawing changed
        // the battle, the sample of that same second would show it.
        if (isDrawn) engine::Screen::Picture();
        states.push_back(StateOf(game));
    }
    // Without damage on both sides, two battles could agree simply because nothing happened in
    // them.
    EXPECT_GT(HeroStatisticsManager::Ins()->GetStatisticsData(true).TotalDamage, 0);
    EXPECT_GT(HeroStatisticsManager::Ins()->GetStatisticsData(false).TotalDamage, 0);
    return states;
}

}   // namespace

TEST(WholeBattle, TheSameSeedGivesTheSameBattleDrawnOrNot) {
    // With an optional, emplace destroys the first driver before it builds the second, so the two
    // do not exist at the same time.
    std::optional<BattleDriver> game(BothPlay(5));
    const std::vector<std::string> headless = PlayAMinute(*game, false);

    // In another run, and after another battle that was left in the middle of a wave.
    game.emplace(BothPlay(6));
    // Another seed has to end in another state, or the equality checked below would prove little.
    EXPECT_NE(PlayAMinute(*game, false).back(), headless.back());
    game->StartTurn();
    game->Step(3s);
    game->LeaveBattle();
    game->StartBattle(BothPlay(5));
    const std::vector<std::string> drawn = PlayAMinute(*game, true);
    // The assertion stops at the first second that differs, which is where the two battles parted.
    for (size_t second = 0; second < headless.size(); ++second)
        ASSERT_EQ(headless[second], drawn[second]) << "in second " << second;
}

TEST(WholeBattle, TwentyBattlesLeaveNothingBehind) {
    BattleDriver game(BothPlay(1));
    std::map<std::string, int> afterTheFirst;
    for (int battle = 1; battle <= 20; ++battle) {
        // The first is played in full, since the engine sets up some of its steps at their first use. Each of the
        // others is cut short at another moment, and every second one is left without having ended.
        if (battle == 1) game.PlayToTheEnd();
        game.StartTurn();
        // The cut moves from 0.4 s in battle 1 to 8 s in battle 20.
        game.Step(battle * 400ms);
        if (battle % 2 == 1) {
            // The player gives up in battles 1, 5, 9, 13 and 17, the opponent in 3, 7, 11, 15 and
            // 19. These battles then run on for 0.2 to 3.8 s.
            game.Battle().Surrender(battle % 4 == 1 ? ECamp::Player : ECamp::Opponent);
            game.Step(battle * 200ms);
        }
        game.LeaveBattle();
        game.Step(6s);   // for the trophies to arrive
        // Counted after the battle is left and before the next one starts, so that no running
        // battle is in the numbers.
        if (battle == 1) afterTheFirst = engine::Counts();
        ASSERT_EQ(engine::Counts(), afterTheFirst) << "after battle " << battle;
        if (battle < 20) game.StartBattle(BothPlay(uint64_t(battle) + 1));
    }
}

TEST(WholeBattle, RubbishMatchDataStillGivesABattle) {
    const struct {
        std::vector<std::pair<int, int>> Heroes;   // id, level
        std::string Attributes;
    } cases[] = {
        {{}, "not JSON"},
        {{{999999, 1}, {-1, 0}, {501001, -7}, {521001, 2000000000}}, R"([1, {"a": null}])"},
        {{{501001, 1}, {501001, 1}, {521001, 1}, {601001, 1}, {602001, 99}},
         R"({"501001": {"17": 1e300, "4": -1e9, "48": 1e9, "77777": 5, "x": "y"}, "521001": {"3": 0, "7": -5},
             "601001": 3, "0": {"3": 1}})"},
        {{{502001, 1}, {522001, 1}}, R"({"502001": {"17": 1e9, "4": 1e9, "10": 1e9, "9": 1e9}, "522001": {"3": 1e9,
                                         "7": 1e9, "100": 1}})"},
    };
    BattleDriver game;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Attributes);
        OpponentMatchData match;
        match.icon = match.frame = -3;
        // The cases have 0, 4, 5 and 2 heroes, so the third gets the largest int and the others a
        // value next to the smallest.
        match.cup = each.Heroes.size() % 2 ? 2147483647 : -2147483647;
        match.match_attr = each.Attributes;
        // The null comes first in every list, so even the case without heroes hands over a crew
        // that isn't empty.
        match.dress_heros.push_back(nullptr);
        for (const auto& [id, level] : each.Heroes) match.dress_heros.push_back(std::make_shared<HeroData>(id, level));

        game.LeaveBattle();
        game.StartBattle({.Match = &match, .IsComputerOn = true, .IsPlayerScripted = true});
        EXPECT_NE(game.Battle().GetCaptainEntity(ECamp::Opponent), nullptr);
        game.PlayTurn();
        // Giving up settles the outcome, so Lose can be expected whatever the odd attributes did
        // to the fight.
        game.Battle().Surrender(ECamp::Player);
        EXPECT_EQ(game.PlayToTheEnd(), EBattleState::Lose);
    }
}

// A sample of what bench_soak plays. Any error line fails it.
class WildDuel : public testing::TestWithParam<int> {};
// The values serve as seeds. The generated tests are named by position, so the one ending in /0
// plays seed 1 and the one ending in /1 plays seed 3.
INSTANTIATE_TEST_SUITE_P(Seeds, WildDuel, testing::Values(1, 3));

TEST_P(WildDuel, EndsWithItsReport) {
    const DuelResult result = Play(Duel::Wild(uint64_t(GetParam())));
    EXPECT_TRUE(result.HasEnded);
    EXPECT_FALSE(result.Shapes.empty());
}
