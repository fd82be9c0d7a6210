#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <cstdint>
#include <vector>

namespace game {

// A finished game whose rewards the player has not received yet.
struct UnpaidChessGame {
    int State = 0;   // an EBattleState
    int Place = 0;
    int64_t CheckTime = 0;    // of its end; the server counts each once
    bool IsCounted = false;   // by the server
    int Score = 0;            // the points of the place, doubled by the VIP card
    int Rank = 0;             // the AutoChessRankCfg row that pays; 0 in old saves, which lack the score too
    int64_t Season = 0;       // start of the season that it counts for; 0: none
};
RECORD(UnpaidChessGame, State, Place, CheckTime, IsCounted, Score, Rank, Season)

class ChessData : public DataBlock {
public:
    ChessData();
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> CurArenaId{this, "CurArenaId"};       // the area that the player chose
    Property<int64_t> TotalPoint{this, "TotalPoint"};   // of the joined season
    // The last one is paid first.
    Property<std::vector<UnpaidChessGame>> UnpaidGames{this, "UnpaidGames"};
};

}   // namespace game
