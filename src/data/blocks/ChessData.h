#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <cstdint>
#include <vector>

namespace game {

// A finished game that waits for the server to count its points.
struct UnpaidChessGame {
    int State = 0;   // an EBattleState
    int Place = 0;
    int64_t CheckTime = 0;
    bool IsCounted = false;
};
RECORD(UnpaidChessGame, State, Place, CheckTime, IsCounted)

class ChessData : public DataBlock {
public:
    ChessData() : DataBlock(DBNameConfig::ChessDBName) {}
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> CurArenaId{this, "CurArenaId"};       // the area that the player chose
    Property<int64_t> TotalPoint{this, "TotalPoint"};   // of the joined season
    // The last one is paid first.
    Property<std::vector<UnpaidChessGame>> UnpaidGames{this, "UnpaidGames"};
};

}   // namespace game
