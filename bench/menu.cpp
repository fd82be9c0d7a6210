// How quickly the main menu's windows open, and what rewards cost.
#include "Ratio.h"

#include "app/Game.h"
#include "data/items/RewardShow.h"
#include "engine/app/App.h"
#include "engine/app/Run.h"
#include "framework/ZaveDedi.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/rewards/RewardTools.h"

#include <filesystem>

using namespace game;

namespace {

// The longest of the frames in which a window comes.
double MsToOpen(engine::Program& program, const char* window, const engine::Args& args) {
    double longest = 0;
    for (int frame = 0; frame < 4; ++frame) {
        const auto start = std::chrono::steady_clock::now();
        if (frame == 0) ZaveDedi::UIMgr().ShowWindowWithName(window, args);
        program.Frame();
        const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
        longest = std::max(longest, spent.count());
    }
    return longest;
}

}   // namespace

int main() {
    const auto folder = std::filesystem::temp_directory_path() / "r7-bench-menu";
    std::filesystem::remove_all(folder);
    engine::RunOptions options = GameOptions();
    options.Headless = true;
    options.DataFolder = folder;
    engine::Program program(std::move(options));
    for (int i = 0; i < 1200; ++i) program.Frame();

    bool isMet = true;
    const std::vector<RewardShow> rewards(20, RewardTools::GetRewardShowById(100001, 5));
    const std::pair<const char*, engine::Args> windows[] = {{"Backpack", {}},
                                                            {"PlayerInfo", {}},
                                                            {"ResPop", {100131, true}},
                                                            {"PropSelectInfo", {100201, true}},
                                                            {"PropSelect", {100201}},
                                                            {"RewardPop", {rewards, nullptr}},
                                                            {"ResLackPop", {100001, 5}},
                                                            {"SeniorReward", {506001}}};
    for (const auto& [window, args] : windows)
        isMet &= bench::Report(window, MsToOpen(program, window, args), 16, "ms");

    const double thousandRolls = bench::Median(20, 10, [] {
        RewardMap found;
        for (int i = 0; i < 1000; ++i) DropBag::Of(10201).Roll(found);
        bench::Keep(found);
    });
    isMet &= bench::Report("1,000 rolled bags", thousandRolls / 1e6, 1, "ms");
    std::filesystem::remove_all(folder);
    return isMet ? 0 : 1;
}
