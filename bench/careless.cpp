// A careless hand plays as a newcomer and as a veteran, each for so many hours of game time:
//
//     bench_careless [hours] [seed] [newcomer|veteran] [--draw]
//
// It fails if it finds a fault, and saves a picture of each in the current folder. The game's log goes to stderr.
// With --draw the screen is drawn as in a window, which is several times slower and also finds drawing that runs away.

#include "LiveScreen.h"

#include "engine/app/Screen.h"
#include "engine/core/Log.h"
#include "engine/draw/DrawThreads.h"
#include "engine/draw/picture/PaintedSizes.h"
#include "framework/ui/UIManager.h"
#include "support/CarelessHand.h"
#include "tools/windows/WindowSamples.h"

#include <fmt/format.h>
#include <malloc.h>

#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstdlib>

namespace {

// No button leads to these, or only one that the hand hardly ever meets. Left out: the forced update, which has no way
// out on purpose, and the GM console, which wipes the player's data.
constexpr std::string_view Exhibited[] = {"ChallengeTag",
                                          "ChapterAchievement",
                                          "CheckInNewbie",
                                          "DailyChallenge",
                                          "DivineFruitDetail",
                                          "DivineFruitMix",
                                          "DivineFruitRefine",
                                          "DivineTree",
                                          "Facebook",
                                          "Fund",
                                          "HeroAutoComposeAnim",
                                          "HeroComposeResult",
                                          "HeroSkillReset",
                                          "KitTestSuite",
                                          "MainLevelReward",
                                          "MixTip",
                                          "MonthCardExchange",
                                          "PastWars",
                                          "PiggyBank",
                                          "PvP",
                                          "ResLackPop",
                                          "VersionPreview",
                                          "XDetail",
                                          "XPause",
                                          "XRelive",
                                          "XWaveSettlement"};

std::vector<CarelessHand::Exhibit> Exhibits() {
    const std::vector<tools::WindowSample> samples = tools::AllWindowSamples();
    std::vector<CarelessHand::Exhibit> exhibits;
    for (const std::string_view window : Exhibited) {
        const auto sample = std::ranges::find(samples, window, &tools::WindowSample::Window);
        if (sample == samples.end()) throw std::runtime_error(fmt::format("{} has no sample", window));
        exhibits.push_back({sample->Window, sample->Prepare, sample->InBattle});
    }
    return exhibits;
}

// The highest figure of a run, and what is beyond reason.
struct Gauge {
    const char* Name;
    double Limit;
    double Most = 0;
};

struct Gauges {
    Gauge Heap{"MB of memory", 900}, Store{"MB of painted pictures", 350},
        Painted{"MB painted in a sixth of a second", 120};
    Gauge Frame{"ms of the main thread for a frame", 500}, Painting{"ms of all threads for a sixth of a second", 4000};
};

// Draws like a window, but without waiting for real time. Every frame orders its pictures, since one wrong frame is
// enough to order a huge one. Only every tenth is filled with pixels, and then waits for the background painters.
class WatchedScreen {
public:
    WatchedScreen(CarelessHand& hand, Gauges& gauges) : _hand(hand), _gauges(gauges) {
        _canvas.UseThreads();
        _begins = engine::Loop::At(engine::Step::Events).Add(-100, [this] { _frameStart = bench::LiveScreen::Now(); });
        _draws = engine::Loop::At(engine::Step::Draw).Add([this] { Draw(); });
    }

private:
    void Draw() {
        if (_canvas.Width() != engine::Screen::Width() || _canvas.Height() != engine::Screen::Height())
            _canvas.Resize(engine::Screen::Width(), engine::Screen::Height());
        _canvas.Begin(engine::Black);
        engine::Screen::Paint(_canvas);
        const bool isFilled = ++_frames % 10 == 0;
        if (isFilled) _canvas.Finish();
        Measure(_gauges.Frame, bench::LiveScreen::Now().MainThread - _frameStart.MainThread);
        if (!isFilled) return;

        _canvas.Threads()->WaitForBackground();
        const double storeMb = StoreMb(), processorMs = bench::LiveScreen::Now().Processor;
        Measure(_gauges.Store, storeMb);
        Measure(_gauges.Painted, storeMb - std::exchange(_storeMb, storeMb));
        Measure(_gauges.Painting, processorMs - std::exchange(_processorMs, processorMs));
        if (_frames % 60 == 0) Measure(_gauges.Heap, double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6);
    }

    void Measure(Gauge& gauge, double figure) {
        figure = std::ceil(figure);
        if (figure <= gauge.Most) return;
        gauge.Most = figure;
        engine::Log(engine::LogLevel::Log, fmt::format("hand: {:.0f} {}", figure, gauge.Name));
        if (figure > gauge.Limit) _hand.Report(fmt::format("more than {} {}", gauge.Limit, gauge.Name));
    }

    static double StoreMb() { return double(engine::PaintedSizes::BytesKept()) / 1e6; }

    CarelessHand& _hand;
    Gauges& _gauges;
    engine::Canvas _canvas{engine::Screen::Width(), engine::Screen::Height()};
    int _frames = 0;
    bench::FrameCost _frameStart = bench::LiveScreen::Now();
    double _storeMb = StoreMb(), _processorMs = _frameStart.Processor;
    engine::Subscription _begins, _draws;
};

const CarelessHand* playing = nullptr;

// Not safe in a signal handler, but the program is lost anyway.
void ReportCrash(int signal) {
    std::signal(signal, SIG_DFL);
    fmt::print("FAULT: crash{}\n", engine::StackTrace());
    if (playing) fmt::print("{}", playing->Situation());
    std::raise(signal);
}

bool Play(CarelessHand::Player who, const char* name, double hours, uint64_t seed, bool draws) {
    Gauges gauges;
    CarelessHand::Options options{.Who = who, .Seed = seed, .Exhibits = Exhibits()};
    if (draws) options.Attach = [&](CarelessHand& hand) { return std::make_shared<WatchedScreen>(hand, gauges); };
    CarelessHand hand(options);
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
    if (draws)
        for (const Gauge& gauge : {gauges.Heap, gauges.Store, gauges.Painted, gauges.Frame, gauges.Painting})
            fmt::print("  at most {:.0f} {} (limit {})\n", gauge.Most, gauge.Name, gauge.Limit);
    return hand.Faults().empty();
}

}   // namespace

int main(int argc, char** argv) {
    std::vector<std::string> given(argv + 1, argv + argc);
    const bool draws = std::erase(given, "--draw") > 0;
    const double hours = given.size() > 0 ? std::atof(given[0].c_str()) : 1;
    const uint64_t seed = given.size() > 1 ? std::strtoull(given[1].c_str(), nullptr, 10) : 1;
    const std::string only = given.size() > 2 ? given[2] : "";
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE}) std::signal(signal, ReportCrash);

    bool isSound = true;
    if (only != "veteran") isSound &= Play(CarelessHand::Player::Newcomer, "newcomer", hours, seed, draws);
    if (only != "newcomer") isSound &= Play(CarelessHand::Player::Veteran, "veteran", hours, seed, draws);
    return isSound ? 0 : 1;
}
