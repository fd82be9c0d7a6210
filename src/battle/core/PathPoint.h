#pragma once

#include "engine/core/value/Enum.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Node.h"

#include <vector>

namespace game::battle {

ENUM(PathPointType, Normal, Across, Portal)

// A point of a monster path. From an Across point monsters leap to `LinkPoint`, and a Portal teleports them there.
class PathPoint : public engine::Component {
public:
    int Idx = 0;   // its index in the path
    PathPointType PathType = PathPointType::Normal;
    engine::Ref<PathPoint> LinkPoint;

    engine::Vector3 Position() const { return Object().Position(); }
};
AUTHORED(PathPoint, Idx, PathType, LinkPoint)

// The points live as long as the map.
using MonsterPath = std::vector<PathPoint*>;

}   // namespace game::battle
