// The longest frame at the first opening of each window, drawn at 1080 x 1920, and what rewards cost.
// `bench_menu Shop Mail` opens only these windows.
#include "LiveScreen.h"
#include "Ratio.h"
#include "engine/input/InputScript.h"

#include "framework/ui/UIManager.h"
#include "tools/windows/WindowStage.h"
#include "ui_common/rewards/RewardTools.h"

using namespace game;

namespace {

// How far the lists in a component have scrolled, together.
float Scrolled(const engine::UiComponent& component) {
    float sum = component.Scroll() ? component.Scroll()->Y() : 0;
    for (int i = 0; i < component.ChildCount(); ++i)
        if (const auto* child = dynamic_cast<const engine::UiComponent*>(component.ChildAt(i))) sum += Scrolled(*child);
    return sum;
}

// Drags the open window's list up and down, and checks that nine frames in ten fit into a 60th of a second.
bool MeasureScrolling(tools::WindowStage& stage, bench::LiveScreen& screen, const engine::UiComponent& window) {
    const engine::Task<> drags = engine::PlayInputScript(
        "drag 540 1500 540 500 2\ndrag 540 1500 540 500 2\n"
        "drag 540 500 540 1500 2\ndrag 540 500 540 1500 2");
    float farthest = 0;
    while (!drags.IsDone()) {
        stage.Play(0.1);
        farthest = std::max(farthest, Scrolled(window));
    }
    if (farthest < 1000) {
        std::printf("MISS the list moved only %.0f units\n", farthest);
        return false;
    }
    bench::FrameCosts frames = screen.TakeCosts();
    std::ranges::sort(frames, {}, &bench::FrameCost::Clock);
    return bench::Report("scrolling it, nine frames in ten", frames[frames.size() * 9 / 10].Clock, 1000.0 / 60, "ms");
}

}   // namespace

int main(int count, char** arguments) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);   // a whole run takes minutes
    tools::WindowStage stage(LanguageEnum::English);
    bench::LiveScreen screen;
    bool isMet = true;
    std::vector<std::string> windows(arguments + 1, arguments + count);
    if (windows.empty()) windows = UIManager::WindowNames();
    for (const std::string& window : windows) {
        stage.Play(0.5);   // whatever lies behind it has been drawn
        const engine::UiComponent* shown = stage.Show(window + "Presenter");
        if (!shown) {
            isMet = false;
            continue;
        }
        // Only the frames of the opening: a sample may have loaded a battle before, and may wait a moment after.
        bench::FrameCosts frames = screen.TakeCosts();
        if (frames.size() > 100)
            std::printf("     a change of scenes: at most %.0f ms of the main thread\n",
                        Longest(frames, &bench::FrameCost::MainThread));
        frames.erase(frames.begin(), frames.end() - (tools::WindowStage::OpeningFrames + 6));
        const std::string name =
            fmt::format("{} (main thread {:.0f})", window, Longest(frames, &bench::FrameCost::MainThread));
        isMet &= bench::Report(name.c_str(), Longest(frames, &bench::FrameCost::Clock), 50, "ms");
        if (window == "Shop") isMet &= MeasureScrolling(stage, screen, *shown);
        stage.Clear();
    }

    const double thousandRolls = bench::Median(20, 10, [] {
        RewardMap found;
        for (int i = 0; i < 1000; ++i) DropBag::Of(10201).Roll(found);
        bench::Keep(found);
    });
    isMet &= bench::Report("1,000 rolled bags", thousandRolls / 1e6, 1, "ms");
    return isMet ? 0 : 1;
}
