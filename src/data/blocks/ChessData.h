#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"
#include "engine/core/Record.h"

#include <cstdint>

namespace game {

// A finished game whose points the server has not accepted yet.
struct UnpaidChessGame {
    int State = 0;   // an EBattleState
    int Place = 0;   // 0: there is no such game
    int64_t CheckTime = 0;
};
RECORD(UnpaidChessGame, State, Place, CheckTime)

class ChessData : public DataBlock {
public:
    ChessData() : DataBlock(DBNameConfig::ChessDBName) {}
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> CurArenaId{this, "CurArenaId"};       // the area that the player chose
    Property<int64_t> TotalPoint{this, "TotalPoint"};   // of the joined season
    Property<UnpaidChessGame> UnpaidGame{this, "UnpaidGame"};
};

}   // namespace game
