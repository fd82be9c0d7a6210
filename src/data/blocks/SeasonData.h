#pragma once

#include "data/record/DataBlock.h"

namespace game {

// The main trophy ladder.
class SeasonData : public DataBlock {
public:
    SeasonData();
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> SeasonMaxCupNum{this, "SeasonMaxCupNum"};
};

}   // namespace game
