// A careless hand plays as a newcomer and as a veteran, each for so many hours of game time:
//
//     bench_careless [hours] [seed] [newcomer|veteran]
//
// It fails if it finds a fault, and saves a picture of each in the current folder. The game's log goes to stderr.

#include "engine/app/Screen.h"
#include "engine/core/Log.h"
#include "framework/ui/UIManager.h"
#include "support/CarelessHand.h"

#include <fmt/format.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>

namespace {

const CarelessHand* playing = nullptr;

// Not safe in a signal handler, but the program is lost anyway.
void ReportCrash(int signal) {
    std::signal(signal, SIG_DFL);
    fmt::print("FAULT: crash{}\n", engine::StackTrace());
    if (playing) fmt::print("{}", playing->Situation());
    std::raise(signal);
}

bool Play(CarelessHand::Player who, const char* name, double hours, uint64_t seed) {
    CarelessHand hand({.Who = who, .Seed = seed});
    playing = &hand;
    hand.OnFault = [&](const std::string& fault) {
        const std::string file = fmt::format("careless-{}-{}-{}.png", name, seed, hand.Faults().size());
        engine::SavePng(engine::Screen::Picture(), file);
        fmt::print("FAULT: {}  see {}\n", fault, file);
    };
    hand.Play(std::chrono::duration<double>(hours * 3600));
    playing = nullptr;

    std::vector<std::string> missed = game::UIManager::WindowNames();
    std::erase_if(missed, [&](const std::string& window) { return hand.ReachedWindows().contains(window); });
    fmt::print(
        "{}, seed {}: {} faults in {} actions, {} ladder and {} auto-chess battles, {} restarts, {} midnights, "
        "{} server faults\n",
        name, seed, hand.Faults().size(), hand.Actions, hand.LadderBattles, hand.ChessBattles, hand.Restarts,
        hand.Midnights, hand.ServerFaults);
    fmt::print("  reached {}: {}\n", hand.ReachedWindows().size(), fmt::join(hand.ReachedWindows(), " "));
    fmt::print("  missed {}: {}\n", missed.size(), fmt::join(missed, " "));
    return hand.Faults().empty();
}

}   // namespace

int main(int argc, char** argv) {
    const double hours = argc > 1 ? std::atof(argv[1]) : 1;
    const uint64_t seed = argc > 2 ? std::strtoull(argv[2], nullptr, 10) : 1;
    const std::string_view only = argc > 3 ? argv[3] : "";
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE}) std::signal(signal, ReportCrash);

    bool isSound = true;
    if (only != "veteran") isSound &= Play(CarelessHand::Player::Newcomer, "newcomer", hours, seed);
    if (only != "newcomer") isSound &= Play(CarelessHand::Player::Veteran, "veteran", hours, seed);
    return isSound ? 0 : 1;
}
