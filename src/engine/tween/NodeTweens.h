#pragma once

#include "engine/math/Vector.h"
#include "engine/tween/Tween.h"

#include <vector>

namespace engine {

class Node;

// The properties of a scene object that animations and tweens can change.
namespace NodeProperties {
extern const Property Position;        // in the world
extern const Property LocalPosition;   // below the parent, as all that follow
extern const Property Angles;
extern const Property Scale;
}   // namespace NodeProperties

enum class Axis { X, Y, Z };

Tween TweenPosition(Node& node, Vector3 to, float seconds);
Tween TweenPosition(Node& node, Axis axis, float to, float seconds);
Tween TweenLocalPosition(Node& node, Vector3 to, float seconds);
Tween TweenLocalPosition(Node& node, Axis axis, float to, float seconds);
Tween TweenScale(Node& node, Vector3 to, float seconds);
Tween TweenScale(Node& node, float to, float seconds);   // all axes
Tween TweenScale(Node& node, Axis axis, float to, float seconds);

// Evenly along a smooth line, from where the object is through all points. Each part of the line is made of
// `resolution` straight ones.
Tween TweenAlong(Node& node, std::vector<Vector3> points, float seconds, int resolution = 10);

}   // namespace engine
