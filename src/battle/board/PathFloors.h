#pragma once

#include "battle/board/TileFloor.h"

#include <vector>

namespace game::battle {

// The tiles of the path on one camp's half of the map.
class PathFloors {
public:
    explicit PathFloors(ECamp camp) : _camp(camp) {}

    // Returns the floor components of this camp's half of the map in the scene.
    std::vector<TileFloor*> GetFloorBlocks() const;
    // Takes the floors, works out their directions, names them and gives each its arrows.
    void InitFloorBlocksMap(const std::vector<TileFloor*>& floors);
    // Returns the tiles before and after this one: right, left, above, below. It logs a tile that has none.
    std::vector<TileFloor*> GetAroundFloorBlocks(const TileFloor& floor) const;
    void RoundResetFloorBlocks();

private:
    TileFloorDirectionType DirectionOf(const TileFloor& floor) const;

    ECamp _camp;
    std::vector<engine::Ref<TileFloor>> _floorBlocks;
};

}   // namespace game::battle
