// Plays the scripted player in auto-chess lobbies of eight, and checks his places against docs/pace.md.
//
//     bench_chess [games a line] [--cores N] [--seed FIRST] [--only NAME] [--log FILE]
//
// The marks are meant for the default of 100 games a line.
#include "Workers.h"

#include <fmt/format.h>

#include <array>

namespace {

constexpr size_t LobbySize = 8;

// The opponent on screen plays as well as the player's last ladder opponent, so each line names a luck point.
struct Line {
    std::string Name;
    PlayStyle Style;
    int LuckyPoint, Points;
    double LeastFirsts, MostFirsts;   // in percent
};

const Line Lines[] = {
    {"careless, first rank", PlayStyle::Careless(), Duel::Mate, 0, 0, 40},
    {"sensible, first rank", PlayStyle::SensibleInChess(), Duel::Mate, 0, 20, 50},
    {"careless, third rank", PlayStyle::Careless(), Duel::Mate, 500, 0, 40},
    {"sensible, third rank", PlayStyle::SensibleInChess(), Duel::Mate, 500, 10, 45},
};

}   // namespace

int main(int count, char** arguments) {
    const bench::DuelOptions options(count, arguments, 100);
    std::vector<const Line*> lines;
    std::vector<Duel> duels;
    for (const Line& line : Lines) {
        if (line.Name.find(options.Only) == std::string::npos) continue;
        lines.push_back(&line);
        for (int index = 0; index < options.Battles; ++index) {
            Duel& duel = duels.emplace_back(Duel::Chess(uint64_t(options.FirstSeed + index), line.Points));
            duel.Style = line.Style;
            duel.LuckyPoint = line.LuckyPoint;
        }
    }
    if (lines.empty()) return fmt::print("no line has \"{}\" in its name\n", options.Only), 2;
    const std::vector<DuelResult> all = bench::PlayAll(duels, options);

    int missed = bench::CountBroken(all);
    double carelessPlace = 0;
    for (auto next = all.begin(); const Line* line : lines) {
        std::array<int, LobbySize + 1> games{};   // by place; 0 for those that never ended
        double places = 0;
        for (int index = 0; index < options.Battles; ++index, ++next) {
            ++games.at(size_t(next->Place));
            places += next->Place;
        }
        const double firsts = 100.0 * games[1] / options.Battles, place = places / options.Battles;
        // Each sensible line follows the careless one with the same opponents, and must come off better.
        const bool isBetter = line->Style.IsCareless || carelessPlace == 0 || place < carelessPlace;
        carelessPlace = line->Style.IsCareless ? place : 0;
        const bool isMet = line->LeastFirsts <= firsts && firsts <= line->MostFirsts && isBetter;
        missed += !isMet;
        fmt::print("{:4} {:22} {:3.0f}% first places ({} to {}), {:.1f} on average{}; games by place: {}\n",
                   isMet ? "ok" : "MISS", line->Name, firsts, line->LeastFirsts, line->MostFirsts, place,
                   isBetter ? "" : ", no better than careless", fmt::join(games.begin() + 1, games.end(), " "));
    }
    return missed == 0 ? 0 : 1;
}
