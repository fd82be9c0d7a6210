#pragma once

#include "framework/hook/Hook.h"

#include <cstdint>
#include <optional>

namespace game {

// What the search, the battle's result and the Battle tab need from the seasons, the rank road and the tutorial. The
// defaults are for a game without these features.
struct LadderHooks : HookSet<LadderHooks> {
    // The end of the running ladder season in seconds since 1970, if the player has joined it.
    OptionalHook<std::optional<int64_t>()> JoinedSeasonEnd;
    // Joins the running season if the player's trophies allow it.
    OptionalHook<void()> InitSeasonData;
    // Whether the rank road holds a reward to claim.
    OptionalHook<bool()> GetRankCabGetReward;
    // Whether the season pass is open. It must first bring the pass's data up to the running season.
    OptionalHook<bool()> CheckSeasonOpen;
    // The start of the auto-chess season that a game counts for, in seconds since 1970: the joined one, also if it has
    // just ended, or else the running one, if there is one.
    OptionalHook<std::optional<int64_t>()> ChessSeasonStart;

    OptionalHook<void(int guideId)> DoGuide;
    OptionalHook<void()> OnFirstRankUpgrade;   // the player has left the first rank
};

}   // namespace game
