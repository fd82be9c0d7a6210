#pragma once

#include "engine/core/collection/OrderedMap.h"

#include <vector>

namespace game {

struct ActiveTemplate02_WaveRewardCfg;

// A cell of the treasure hunt.
struct Block {
    const ActiveTemplate02_WaveRewardCfg* Cfg = nullptr;
    int Row = 0;     // from 1
    int Index = 0;   // in its row, from 0
    int ObtainedTimes = 0;
    bool IsUp = false;   // the row's top prize; drawing it also grants the rest of the row
    int GameLoop = 0;    // the id of the grid's layout

    int RemainTimes() const;
    bool IsExhausted() const { return RemainTimes() < 1; }
};

// The cells by row number, in the order of the table: from the last row down to row 1.
using TreasureGrid = engine::OrderedMap<int, std::vector<Block>>;

}   // namespace game
