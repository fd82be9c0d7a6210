#pragma once

namespace game {

// The three tracks of the festival pass. The last two are sold.
enum class SeasonPassLevel { SeasonPassFree, SeasonPassBase, SeasonPassPremium };

}   // namespace game
