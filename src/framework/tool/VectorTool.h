#pragma once

#include "engine/math/Vector.h"

#include <cmath>

// Nothing in the game calls these yet.
namespace game::VectorTool {

// Takes radians, unlike engine::DirectionOf.
inline engine::Vector2 Get2DirByAngle(float radians) { return {std::cos(radians), std::sin(radians)}; }

// The vector turned a quarter counter-clockwise.
inline engine::Vector2 Get2DVectical(engine::Vector2 vector, bool isNormalized) {
    return (isNormalized ? vector.Normalized() : vector).Perpendicular();
}

}   // namespace game::VectorTool
