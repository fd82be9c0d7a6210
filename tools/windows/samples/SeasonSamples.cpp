/*
 * Builds samples of the arena season, season pass and PvP windows. The callable in a sample first
 * writes the player, pass or arena data that the window shows, and then returns the window's
 * arguments, which are empty when the data alone decides the picture. Some samples also carry a
 * Press callback, which works on the window itself and so needs it open.
 */
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/blocks/PvPData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "features/pvp/PvPManager.h"
#include "framework/ui/UIManager.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

constexpr int diamond = 100002, seasonCrest = 104010;

// Brings the stock of an item to exactly `count` by passing on the difference: with 500 held and
// 30 wanted the change is -470. A difference of zero changes nothing.
void Hold(int item, int count) {
    SimDataManager& items = SimDataManager::Ins();
    if (const int lacking = count - items.GetResItemNum(item)) items.ChangeResItemNum(item, lacking, {});
}

// The rewards of the first `claimed` levels are taken.
Args Pass(int level, int claimed, bool isBought) {
    GetData<PlayerDB>().CupNum = GetData<PlayerDB>().MaxCupNum = 1200;
    ArenaSeasonPassManager::Ins().CheckUpdateSeason();
    ArenaSeasonPassData& pass = GetData<ArenaSeasonPassData>();
    // Clears purchases and claims left by an earlier sample. It has to come before the writes
    // below, or it would wipe them.
    pass.ResetData();
    pass.SeasonCurLv = level;
    if (isBought) pass.AllBuy = {1};
    // Levels are keyed from 1. Pass(5, 3, false) marks levels 1 to 3 with {0} and leaves 4 and 5
    // unclaimed; a bought pass marks both 0 and 1 for each claimed level.
    for (int each = 1; each <= claimed; ++each)
        pass.AllReceiveRewards.Edit()[each] = isBought ? std::vector{0, 1} : std::vector{0};
    Hold(seasonCrest, level == 30 ? 80 : 30);
    Hold(diamond, 500);
    return {};
}

Args Arena(int trophies, int attemptsUsed) {
    // Comes before the writes, so that a reset made here cannot replace the attempt count set
    // below.
    PvPManager::Ins().CheckAndResetChallengeCount();
    PvPData& arena = GetData<PvPData>();
    arena.TrophyNum = trophies;
    arena.PvPDayChallengeCount = attemptsUsed;
    arena.SeasonReceiveBoxs = {2};
    return {};
}

// The window is looked up when the callback runs, not when the list is built. The lambda copies
// only the two pointers, so pass string literals or other text that outlives it.
engine::Callback<void()> Press(const char* window, const char* button) {
    return [=] { ZaveDedi::UIMgr().GetWindowWithName(window)->View().Part(button).FireClick(); };
}

}   // namespace

std::vector<WindowSample> SeasonSamples() {
    const auto reset = [] { return Args{1935, 1060, 1260}; };
    return {
        {"SeasonSettlement", "commodore", [] { return Args{2550}; }},
        {"SeasonRankReset", "last", reset},
        {"SeasonRankReset", "new", reset, false, Press("SeasonRankReset", "click_mask"), 3},
        {"ArenaSeasonPass", "free", [] { return Pass(5, 3, false); }},
        {"ArenaSeasonPass", "gold", [] { return Pass(15, 14, true); }},
        {"ArenaSeasonPass", "complete", [] { return Pass(30, 29, true); }},
        {"ArenaSeasonPass", "levels", [] { return Pass(24, 24, true); }, false, Press("ArenaSeasonPass", "btn_buyLv")},
        {"PvP", "bronze", [] { return Arena(33, 2); }},
        {"PvP", "legend", [] { return Arena(163, 0); }},
        {"PvP", "attempts", [] { return Arena(33, 5); }, false, Press("PvP", "comp_main/btn_challeng")},
        {"PvPSeasonReward", "silver", [] { return Arena(50, 0); }},
        {"PvPSeasonSettlement", "gold", [] {
             return Args{1, 80};
         }}};
}

}   // namespace tools
