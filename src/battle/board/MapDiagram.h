#pragma once

#include "battle/entity/BattleBlock.h"

#include <span>
#include <string>
#include <vector>

namespace game::battle {

// What the diagram of a half of a map says; see content/maps/README.md. Positions count from its middle.
struct MapDiagram {
    enum class Step { Walk, Portal, Leap };

    struct Cell {
        GridPos Position;
        int Priority = 0;   // from 1, for the cells that see the most path

        int Index() const { return Position.x + 200 * Position.y; }
    };
    struct PathTile {
        GridPos Position;
        GridPos In, Out;           // the directions in which monsters arrive and leave; zero at a whirlpool or the end
        Step Leave = Step::Walk;   // how they reach the next tile
    };

    // Throws std::invalid_argument if the path doesn't lead from the top row to the captain.
    explicit MapDiagram(std::span<const std::string> rows);

    std::vector<Cell> Cells;      // in reading order
    std::vector<PathTile> Path;   // from the gate to the captain
    std::vector<GridPos> Gaps;
    GridPos BesideCaptain;   // an empty tile, or the captain's own
};

}   // namespace game::battle
