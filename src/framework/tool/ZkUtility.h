#pragma once

#include "engine/math/Vector.h"

#include <string_view>

namespace engine {
class Node;
}

// Nothing in the game calls these yet.
namespace game::ZkUtility {

// Only objects without children take the layer: those of a group, not the group itself.
void SetObjectLayer(engine::Node* obj, std::string_view layerName);
void SetSpriteLayer(engine::Node* obj, std::string_view layerName, int sortOrder);

// Returns a world position just outside the screen, at most this many pixels from its edges.
engine::Vector3 RandomPointInRectangle(float width, float height);

// A point on the circle, not inside it, in the x-y plane.
engine::Vector3 RandomPointInCircle(engine::Vector3 origin, float radius);

}   // namespace game::ZkUtility
