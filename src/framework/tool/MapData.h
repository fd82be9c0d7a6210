#pragma once

#include "engine/core/value/Enum.h"
#include "engine/core/value/Record.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

// The export format of the map editor. The game's own maps don't use it.
namespace game {

struct MapItemData {
    float x = 0, y = 0, z = 0;      // position
    float rx = 0, ry = 0, rz = 0;   // rotation
    float sx = 0, sy = 0, sz = 0;   // scale
    std::string id = {};
};
RECORD(MapItemData, x, y, z, rx, ry, rz, sx, sy, sz, id)

struct MapData {
    std::string bg;
    std::vector<float> portalPos = {0, 0, 0}, playerBornPos = {0, 0, 0};
    std::vector<MapItemData> obstacles, traps, bornPoints;
};
RECORD(MapData, bg, portalPos, playerBornPos, obstacles, traps, bornPoints)

struct MonsterInfo {
    float X = 0, Y = 0, Z = 0;
};
RECORD(MonsterInfo, X, Y, Z)

// A formation of monsters.
struct MonsterGroup {
    int Id = 0;
    std::vector<MonsterInfo> Monsters;
};
RECORD(MonsterGroup, Id, Monsters)

ENUM(MapItemType, Trap, Born)

// Marks a scene object for the export.
class MapItem : public engine::Component {
public:
    int id = 0;
    MapItemType type = MapItemType::Trap;
};
AUTHORED(MapItem, id, type)

}   // namespace game
