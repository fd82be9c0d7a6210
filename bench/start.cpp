// How long a player waits for the city, and what it costs while he looks at it.
#include "LiveScreen.h"
#include "Ratio.h"

#include "app/Game.h"
#include "engine/app/Run.h"
#include "engine/draw/DrawThreads.h"
#include "framework/scene/SceneManager.h"

#include <filesystem>

using namespace game;

namespace {

engine::RunOptions Headless(const std::filesystem::path& folder) {
    engine::RunOptions options = GameOptions();
    options.Headless = true;
    options.DataFolder = folder;
    return options;
}

bool IsInCity() {
    const auto* scenes = engine::Host::Ins().Get<SceneManager>();
    return scenes && scenes->CurScene() && scenes->CurScene()->IsLoadedFinished();
}

// From an empty process to the city on the screen with all its pictures, with the server of this machine.
double MsToCity(const std::filesystem::path& folder) {
    const auto start = std::chrono::steady_clock::now();
    engine::Program program(Headless(folder));
    const bench::LiveScreen screen;
    while (!IsInCity() && program.Frame()) {
    }
    program.Frame();
    screen.Canvas().Threads()->WaitForBackground();
    program.Frame();
    const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
    return spent.count();
}

double MsOfIdleFrame(const std::filesystem::path& folder) {
    engine::Program program(Headless(folder));
    for (int i = 0; i < 1200; ++i) program.Frame();
    return bench::Median(20, 100, [&] { program.Frame(); }) / 1e6;
}

}   // namespace

int main() {
    const auto folder = std::filesystem::temp_directory_path() / "r7-bench-start";
    std::filesystem::remove_all(folder);
    bool isMet = bench::Report("first start, with a new account", MsToCity(folder), 500, "ms");
    isMet &= bench::Report("later start, with the player's data", MsToCity(folder), 500, "ms");
    isMet &= bench::Report("frame of the idle city, undrawn", MsOfIdleFrame(folder), 0.3, "ms");
    std::filesystem::remove_all(folder);
    return isMet ? 0 : 1;
}
