#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"

#include <cstdint>

namespace game {

class ChessData : public DataBlock {
public:
    ChessData() : DataBlock(DBNameConfig::ChessDBName) {}
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> CurArenaId{this, "CurArenaId"};       // the area that the player chose
    Property<int64_t> TotalPoint{this, "TotalPoint"};   // of the joined season
};

}   // namespace game
