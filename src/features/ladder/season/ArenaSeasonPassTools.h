#pragma once

#include "engine/core/collection/OrderedMap.h"

#include <string_view>

namespace game {

struct ArenaSeasonPassCfg;

// The two tracks of rewards. Saves store the numbers.
enum class ArenaSeasonPassLevel { SeasonPassFree, SeasonPassBase };
// One, five or ten levels for diamonds, or ten for money.
enum class ArenaSeasonPassBuyLv { Level1 = 1, Level2, Level3, Level4 };

// What the tables say about the season pass.
namespace ArenaSeasonPassTools {

inline constexpr ArenaSeasonPassLevel Tracks[] = {ArenaSeasonPassLevel::SeasonPassFree,
                                                  ArenaSeasonPassLevel::SeasonPassBase};

using Levels = engine::OrderedMap<int, const ArenaSeasonPassCfg*>;

// The rows of the running season by level. Returns null if the pass is closed, or logs an error and returns null if the
// season has no rows.
const Levels* GetCurSeasonCfgs();
std::string_view GetIconRole();   // empty if the pass is closed

int GetBuyLvCount(ArenaSeasonPassBuyLv kind);
int GetBuyLvNeedDiamond(ArenaSeasonPassBuyLv kind);

}   // namespace ArenaSeasonPassTools

}   // namespace game
