// Plays the scripted player in auto-chess lobbies of eight, and checks his places against docs/pace.md.
//
//     bench_chess [games a line] [first seed]
//
// The marks are meant for the default of 60 games a line.
#include "battle/core/BattleContext.h"
#include "battle/flow/MainBattle.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "features/level/SettlementRules.h"
#include "support/Duel.h"

#include <fmt/format.h>

#include <array>

using namespace game;

namespace {

constexpr int LobbySize = 8;

// The opponent on screen plays as well as the player's last ladder opponent, so each line names a luck point.
struct Line {
    const char* Name;
    PlayStyle Style;
    int LuckyPoint, Points;
    double LeastFirsts, MostFirsts;   // in percent
};

const Line Lines[] = {
    {"careless, first rank", PlayStyle::Careless(), Duel::Deckhand, 0, 0, 40},
    {"sensible, first rank", PlayStyle::Sensible(), Duel::Mate, 0, 5, 45},
    {"sensible, third rank", PlayStyle::Sensible(), Duel::Mate, 500, 3, 40},
};

int PlayForPlace(const Line& line, uint64_t seed) {
    BattleSetup setup = Duel::Even(seed).Setup;
    setup.Cups = line.Points;
    setup.LobbyOpponents = LobbySize - 1;
    setup.BeforeLoading = [&] { GetData<PlayerDB>().LuckyPoint = line.LuckyPoint; };
    BattleDriver game(setup);
    engine::SetLogLevel(engine::LogLevel::Log, false);
    const ScriptedPlayer player(line.Style, seed);
    PlayInRealTurns(game);
    battle::BattleContext& lobby = game.Battle().Context;
    return SettlementRules::CalAutoChessRank(lobby.PlayerData, lobby.Opponents.GetOpponents())
        .Get(lobby.PlayerData.InsID);
}

}   // namespace

int main(int count, char** arguments) {
    const int games = count > 1 ? std::atoi(arguments[1]) : 60, firstSeed = count > 2 ? std::atoi(arguments[2]) : 1;
    if (games < 1 || firstSeed < 1) return fmt::print("usage: bench_chess [games a line] [first seed]\n"), 2;

    int missed = 0;
    for (const Line& line : Lines) {
        std::array<int, LobbySize> places{};
        for (int index = 0; index < games; ++index)
            ++places.at(size_t(PlayForPlace(line, uint64_t(firstSeed + index)) - 1));
        const double firsts = 100.0 * places[0] / games;
        const bool isMet = line.LeastFirsts <= firsts && firsts <= line.MostFirsts;
        missed += !isMet;
        fmt::print("{:4} {:22} {:3.0f}% first places ({} to {}); games by place: {}\n", isMet ? "ok" : "MISS",
                   line.Name, firsts, line.LeastFirsts, line.MostFirsts, fmt::join(places, " "));
        std::fflush(stdout);
    }
    return missed == 0 ? 0 : 1;
}
