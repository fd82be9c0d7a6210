/*
 * Works out which way the path runs over each tile of one camp, from the neighbours in the grid
 * and their place in the path order. InitFloorBlocksMap stores the floors and sets each one's
 * direction, which also becomes part of its name. The stored list holds Refs, and the loops over
 * it pass by floors that no longer exist.
 */
#include "battle/board/PathFloors.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/core/PathConfig.h"
#include "battle/entity/TileConfig.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"

#include <fmt/format.h>
#include <cstdlib>

namespace game::battle {

namespace {

using enum TileFloorDirectionType;

// Meant for two neighbours, which differ on one axis only; if both differed, x would decide. A
// greater y is Up.
TileFloorDirectionType Heading(const TileFloor& from, const TileFloor& to) {
    if (to.CellPos.x != from.CellPos.x) return to.CellPos.x > from.CellPos.x ? Right : Left;
    return to.CellPos.y > from.CellPos.y ? Up : Down;
}

// A corner is named by arrival, then departure: arriving Right and leaving Up gives RightUp. Going
// straight on keeps the plain direction.
TileFloorDirectionType Turn(TileFloorDirectionType arrival, TileFloorDirectionType departure) {
    if (arrival == departure) return arrival;
    if (arrival == Up) return departure == Left ? UpLeft : UpRight;
    if (arrival == Down) return departure == Left ? DownLeft : DownRight;
    if (arrival == Right) return departure == Up ? RightUp : RightDown;
    return departure == Up ? LeftUp : LeftDown;
}

}   // namespace

std::vector<TileFloor*> PathFloors::GetFloorBlocks() const {
    const engine::Node* root = TileConfig::FindTileRoot(_camp);
    return root ? root->AllBelow<TileFloor>() : std::vector<TileFloor*>();
}

void PathFloors::InitFloorBlocksMap(const std::vector<TileFloor*>& floors) {
    // The whole list must be in place before the loop, since DirectionOf looks for neighbours in
    // it and the first tiles would otherwise find none.
    _floorBlocks.assign(floors.begin(), floors.end());
    const auto* display =
        AssetCacheManager::Ins()->GetAssets<engine::Template>(PathConfig::BattlePrefabPath("TileFloorSpeedUpShow"));
    for (TileFloor* floor : floors) {
        floor->Camp = _camp;
        floor->DirectionType = DirectionOf(*floor);
        floor->Object().SetName(fmt::format("{}_{}_{}", floor->CellPos.x, floor->CellPos.y, floor->DirectionType));
        if (display) floor->InitShow(engine::Scene::Copy(*display, &floor->Object()));
    }
}

std::vector<TileFloor*> PathFloors::GetAroundFloorBlocks(const TileFloor& floor) const {
    const auto [x, y] = floor.CellPos;
    std::vector<TileFloor*> around;
    for (GridPos position : {GridPos{x + 1, y}, GridPos{x - 1, y}, GridPos{x, y + 1}, GridPos{x, y - 1}})
        for (const engine::Ref<TileFloor>& other : _floorBlocks)
            if (other && other->CellPos == position && std::abs(other->PathOrder - floor.PathOrder) <= 1)
                around.push_back(other.Get());
    if (around.empty()) engine::Log(engine::LogLevel::Error, "格子(", x, ", ", y, ")周围没有格子");
    return around;
}

void PathFloors::RoundResetFloorBlocks() {
    for (const engine::Ref<TileFloor>& floor : _floorBlocks)
        if (floor) floor->RoundReset();
}

TileFloorDirectionType PathFloors::DirectionOf(const TileFloor& floor) const {
    const TileFloor *before = nullptr, *after = nullptr;
    for (const TileFloor* other : GetAroundFloorBlocks(floor)) {
        if (!before && other->PathOrder < floor.PathOrder) before = other;
        if (!after && other->PathOrder > floor.PathOrder) after = other;
    }
    // Take tile 5 at (2, 3) with tile 4 at (1, 3) and tile 6 at (2, 4): the path arrives Right and
    // leaves Up, so the tile is RightUp.
    if (before && after) return Turn(Heading(*before, floor), Heading(floor, *after));
    // The ends of the path have one neighbour and point straight along it. A tile with none keeps
    // the direction it had.
    if (before) return Heading(*before, floor);
    return after ? Heading(floor, *after) : floor.DirectionType;
}

}   // namespace game::battle
