// Plays battles in which everything is random. Each must end, and none may log an error.
//
//     bench_soak [battles] [--cores N] [--seed FIRST]
//     tools/shot battle out.png --state "wild=17 turn=6"      shows seed 17
#include "Ratio.h"
#include "Workers.h"

int main(int count, char** arguments) {
    const bench::DuelOptions options(count, arguments, 1000);
    std::vector<Duel> duels;
    for (int index = 0; index < options.Battles; ++index)
        duels.push_back(Duel::Wild(uint64_t(options.FirstSeed + index)));
    const std::vector<DuelResult> results = bench::PlayAll(duels, options);

    const DuelResult& longest = *std::ranges::max_element(results, {}, &DuelResult::Turns);
    const DuelResult& slowest = *std::ranges::max_element(results, {}, &DuelResult::LongestWave);
    std::printf("     %d battles; the longest has %d turns (seed %d), the longest wave %.0f s (seed %d)\n",
                options.Battles, longest.Turns, longest.Seed, slowest.LongestWave, slowest.Seed);
    return bench::Report("battles that fail or never end", bench::CountBroken(results), 0, "") ? 0 : 1;
}
