#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <optional>

namespace game {

// A season that has been settled and paid.
struct SeasonResult {
    int MaxCups = 0;     // the most that the player held in the season
    int LastCups = 0;    // at its end
    int ResetCups = 0;   // at the start of the next one
    engine::OrderedMap<int, int> Rewards = {};
};
RECORD(SeasonResult, MaxCups, LastCups, ResetCups, Rewards)

// The main trophy ladder.
class SeasonData : public DataBlock {
public:
    SeasonData();
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> SeasonMaxCupNum{this, "SeasonMaxCupNum"};
    // Kept until the city's pop-ups show it, because a battle may come first.
    Property<std::optional<SeasonResult>> UnseenResult{this, "UnseenResult"};
};

}   // namespace game
