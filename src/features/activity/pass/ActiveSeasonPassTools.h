#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "features/activity/pass/SeasonPassLevel.h"
#include "ui_common/rewards/PassRows.h"

#include <vector>

namespace game {

struct SeasonPassCfg;

// The levels of the running festival pass, and what the player can take from them.
namespace ActiveSeasonPassTools {

using Levels = engine::OrderedMap<int, const SeasonPassCfg*>;
// Empty if no pass is open, or if its round has no rows, which is logged once.
const Levels& GetCurSeasonCfgs();

std::vector<SeasonPassStruct> GetLevelStates();
std::vector<SeasonPassItem> GetCanReceive();

}   // namespace ActiveSeasonPassTools

}   // namespace game
