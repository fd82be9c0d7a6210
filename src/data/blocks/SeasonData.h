#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"

namespace game {

// The main trophy ladder.
class SeasonData : public DataBlock {
public:
    SeasonData() : DataBlock(DBNameConfig::SeasonDBName) {}
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> SeasonMaxCupNum{this, "SeasonMaxCupNum"};
};

}   // namespace game
