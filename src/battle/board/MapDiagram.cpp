/*
 * Turns a map drawn in characters into positions: the path, the cells with their priorities, the
 * gaps and the tile beside the captain. The constructor first collects the signs by position, then
 * TracePath walks from the first # of the top row to the C. RankCells needs that finished path,
 * since it rates a cell by how much of the path lies within reach. A path that can't be followed
 * to its end throws std::invalid_argument.
 */
#include "battle/board/MapDiagram.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <string_view>

namespace game::battle {

namespace {

using Signs = std::map<GridPos, char>;

// The order settles forks: below comes first, then right, left and above, with y growing upwards.
constexpr std::array<GridPos, 4> directions{{{0, -1}, {1, 0}, {-1, 0}, {0, 1}}};
constexpr std::string_view pathSigns = "#@^C";
constexpr float usualReach = 2.15f;   // of a pirate, in tiles

GridPos Moved(GridPos position, GridPos direction) { return {position.x + direction.x, position.y + direction.y}; }

// Returns the direction of a neighbour that has one of the wanted signs.
std::optional<GridPos> FindBeside(const Signs& signs, GridPos position, std::string_view wanted) {
    for (GridPos direction : directions) {
        const auto found = signs.find(Moved(position, direction));
        if (found != signs.end() && wanted.find(found->second) != std::string_view::npos) return direction;
    }
    return std::nullopt;
}

GridPos DirectionTo(const Signs& signs, GridPos position, std::string_view wanted) {
    const auto direction = FindBeside(signs, position, wanted);
    if (!direction) throw std::invalid_argument("the path ends before it reaches the captain");
    return *direction;
}

// Takes each tile out of `signs` as it is passed, so that the path never turns back.
std::vector<MapDiagram::PathTile> TracePath(Signs signs, GridPos start) {
    std::vector<MapDiagram::PathTile> path;
    // The first tile counts as entered from above, by a step down.
    MapDiagram::PathTile tile{.Position = start, .In = {0, -1}, .Out = {}};
    while (true) {
        const auto found = signs.find(tile.Position);
        if (found == signs.end() || pathSigns.find(found->second) == std::string_view::npos)
            throw std::invalid_argument("a leap lands beside the path");
        const char sign = found->second;
        signs.erase(found);
        if (sign == 'C') break;

        GridPos next;
        // A whirlpool reached through another has a zero In, so it is left on foot like a plain
        // tile. The search finds the other one because this tile's sign is already erased.
        if (sign == '@' && tile.In != GridPos{}) {
            const auto exit = std::ranges::find(signs, '@', &Signs::value_type::second);
            if (exit == signs.end()) throw std::invalid_argument("a whirlpool has no exit");
            tile.Leave = MapDiagram::Step::Portal;
            next = exit->first;
        } else if (sign == '^') {
            tile.Leave = MapDiagram::Step::Leap;
            tile.Out = DirectionTo(signs, tile.Position, "~");
            // A leap from (0, 2) over a gap at (0, 1) lands on (0, 0), which the check at the top
            // of the loop requires to be path.
            next = Moved(Moved(tile.Position, tile.Out), tile.Out);
        } else {
            tile.Out = DirectionTo(signs, tile.Position, pathSigns);
            next = Moved(tile.Position, tile.Out);
        }
        path.push_back(tile);
        tile = {.Position = next, .In = tile.Out, .Out = {}};
    }
    // The captain's tile is added after the loop without a way out, so it is the last of the path.
    path.push_back(tile);
    return path;
}

// Returns the length of the path within a pirate's reach, in quarters of a tile.
int PathInReach(GridPos cell, const std::vector<MapDiagram::PathTile>& path) {
    int length = 0;
    const auto count = [&](GridPos tile, GridPos direction, float step) {
        const float x = float(tile.x - cell.x) + float(direction.x) * step;
        const float y = float(tile.y - cell.y) + float(direction.y) * step;
        // Adds 1 for a sample within reach and 0 otherwise; each sample stands for a quarter of a
        // tile.
        length += std::hypot(x, y) <= usualReach;
    };
    for (const MapDiagram::PathTile& tile : path)
        for (float step : {0.125f, 0.375f}) {
            // In points into the tile, so the negative step samples the half on the side of entry.
            // A tile with both directions has four samples, and one at a portal or the captain has
            // two.
            if (tile.In != GridPos{}) count(tile.Position, tile.In, -step);
            if (tile.Out != GridPos{}) count(tile.Position, tile.Out, step);
        }
    return length;
}

void RankCells(std::vector<MapDiagram::Cell>& cells, const std::vector<MapDiagram::PathTile>& path) {
    // Holds each length once, longest first: cells with lengths 12, 9, 9 and 4 get priorities 1,
    // 2, 2 and 3.
    std::set<int, std::greater<>> counts;
    for (const MapDiagram::Cell& cell : cells) counts.insert(PathInReach(cell.Position, path));
    for (MapDiagram::Cell& cell : cells)
        cell.Priority = 1 + int(std::distance(counts.begin(), counts.find(PathInReach(cell.Position, path))));
}

}   // namespace

MapDiagram::MapDiagram(std::span<const std::string> rows) {
    Signs signs;
    std::optional<GridPos> start;
    const int height = int(rows.size());
    for (int line = 0; line < height; ++line) {
        const std::string& row = rows[size_t(line)];
        const int width = int(row.size());
        for (int column = 0; column < width; ++column) {
            // Puts the origin in the middle: in a row of 5, columns 0 to 4 become x from -2 to 2,
            // and the top one of 5 rows gets y = 2.
            const GridPos position{column - width / 2, height / 2 - line};
            const char sign = row[size_t(column)];
            signs[position] = sign;
            if (sign == 'o') Cells.push_back({position});
            if (sign == '~') Gaps.push_back(position);
            if (sign == '#' && line == 0 && !start) start = position;
        }
    }
    if (!start) throw std::invalid_argument("the top row has no path");

    // TracePath erases from its own copy, so the signs are still complete for the search beside
    // the captain.
    Path = TracePath(signs, *start);
    RankCells(Cells, Path);
    const GridPos captain = Path.back().Position;
    // Without a '.' next to him, this is the captain's own position.
    BesideCaptain = Moved(captain, FindBeside(signs, captain, ".").value_or(GridPos{}));
}

}   // namespace game::battle
