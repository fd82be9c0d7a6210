#include "battle/entity/PlayerEntity.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/core/StableSort.h"
#include "framework/table/Rows.h"
#include "support/BattleDriver.h"
#include "support/ScriptedPlayer.h"
#include "tables/HeroCfg.h"

#include <gtest/gtest.h>

#include <cstdlib>

// Plays many duels and prints how they went. It is for tuning the tables, checks nothing, and runs only when asked:
//
//     BATTLES=50 ./test --gtest_also_run_disabled_tests --gtest_filter='*Balance*Sensible*'

using namespace game;
using namespace game::battle;

namespace {

constexpr int AllMapsCups = 400;   // a rank that has every map and boss

struct Line {
    const char* Name;
    PlayStyle Style;
    int LuckyPoint;   // 2, 5 and 8 bring opponents of the levels 1, 2 and 3
    int ChallengeTimes = 3;
};

const Line Lines[] = {
    {"Idle", PlayStyle::Idle(), 2},
    {"CarelessFirstBattle", PlayStyle::Careless(), 2, 1},
    {"SensibleAgainstLevel1", PlayStyle::Sensible(), 2},
    {"SensibleAgainstLevel2", PlayStyle::Sensible(), 5},
    {"SensibleAgainstLevel3", PlayStyle::Sensible(), 8},
    {"NeverMerging", {.Merges = false}, 8},
    {"NeverLevelling", {.LevelShare = 0}, 8},
    {"AlwaysLevelling", {.LevelShare = 1}, 8},
};

// Four pirates, four sea monsters and a captain.
std::vector<int> RandomCrew(engine::Rng& random) {
    std::vector<int> crew;
    for (int campType : {HeroCamp::Pirate, HeroCamp::SeaMonster, HeroCamp::Captain}) {
        std::vector<int> ids;
        for (const HeroCfg& hero : AllRows<HeroCfg>())
            if (hero.CampType == campType) ids.push_back(hero.ID);
        random.Shuffle(ids);
        crew.insert(crew.end(), ids.begin(), ids.begin() + (campType == HeroCamp::Captain ? 1 : 4));
    }
    return crew;
}

int Median(std::vector<int> values) {
    engine::StableSort(values);
    return values[values.size() / 2];
}

}   // namespace

class DISABLED_Balance : public testing::TestWithParam<Line> {};
INSTANTIATE_TEST_SUITE_P(All, DISABLED_Balance, testing::ValuesIn(Lines),
                         [](const auto& line) { return line.param.Name; });

TEST_P(DISABLED_Balance, Marks) {
    const Line& line = GetParam();
    const int battles = std::getenv("BATTLES") ? std::atoi(std::getenv("BATTLES")) : 10;
    int wins = 0, ties = 0;
    std::vector<int> turns, seconds;
    BattleDriver game;
    for (uint64_t seed = 1; seed <= uint64_t(battles); ++seed) {
        game.LeaveBattle();
        PlayerDB& record = PlayerManager::Ins().PlayerData();
        record.LuckyPoint = line.LuckyPoint;
        BattleSetup setup{.Seed = seed, .IsComputerOn = true, .ChallengeTimes = line.ChallengeTimes};
        if (line.ChallengeTimes > 1) {
            engine::Rng random(seed);
            setup.Crew = RandomCrew(random);
            setup.OpponentCrew = RandomCrew(random);
            setup.Cups = AllMapsCups;
        }
        game.StartBattle(setup);
        ScriptedPlayer player(line.Style, seed);
        const double start = engine::Clock::Time();
        const EBattleState result = PlayInRealTurns(game);
        wins += result == EBattleState::Win;
        ties += result == EBattleState::Tie;
        turns.push_back(game.Battle().GetCurrTurnNum());
        seconds.push_back(int(engine::Clock::Time() - start));
        fmt::print(
            "  seed {}: {} {}:{} in turn {} after {} s; captain levels {}:{}; {} summons, {} merges, "
            "{} replacements, {} casts\n",
            seed, result, game.Battle().PlayerHp(), game.Battle().OpponentHp(), turns.back(), seconds.back(),
            game.Side(ECamp::Player).CaptainLevel, game.Side(ECamp::Opponent).CaptainLevel, player.Summons,
            player.Merges, player.Replacements, player.Casts);
    }
    fmt::print("{}: {}% won, {}% tied, median {} turns and {} s\n", line.Name, 100 * wins / battles,
               100 * ties / battles, Median(turns), Median(seconds));
}
