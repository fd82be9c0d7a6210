/*
 * Connects scene nodes to the tween system. Each property wraps a getter and setter pair of Node
 * as functions on plain floats, and the short tween functions pass a property, target numbers and,
 * for a single axis, a mask to TweenProperty. TweenAlong instead animates a number from 0 to 1 and
 * places the node on a SmoothPath itself.
 */
#include "engine/tween/NodeTweens.h"

#include "engine/scene/Node.h"
#include "engine/tween/SmoothPath.h"

#include <memory>

namespace engine {
namespace {

// The fourth number is filler, as these properties have a Count of 3.
std::array<float, 4> Numbers(Vector3 v) { return {v.x, v.y, v.z, 0}; }
std::array<float, 4> Each(float value) { return {value, value, value, 0}; }
// X gives 1, Y 2 and Z 4, matching the order in which VectorProperty lays out the numbers.
uint8_t Only(Axis axis) { return uint8_t(1 << int(axis)); }

// The accessors are template parameters because a lambda can become a plain function pointer only
// if it captures nothing. The object must be passed as the address of a Node, since the casts from
// void* check nothing.
template <Vector3 (Node::*Get)() const, void (Node::*Set)(Vector3)>
constexpr Property VectorProperty(std::string_view name, bool isAngle = false) {
    return {name, 3,
            [](const void* node, float* values) {
                const Vector3 v = (static_cast<const Node*>(node)->*Get)();
                values[0] = v.x, values[1] = v.y, values[2] = v.z;
            },
            [](void* node, const float* values) {
                (static_cast<Node*>(node)->*Set)({values[0], values[1], values[2]});
            },
            isAngle};
}

}   // namespace

const Property NodeProperties::Position = VectorProperty<&Node::Position, &Node::SetPosition>("Position");
const Property NodeProperties::LocalPosition =
    VectorProperty<&Node::LocalPosition, &Node::SetLocalPosition>("Position");
const Property NodeProperties::Angles = VectorProperty<&Node::LocalAngles, &Node::SetLocalAngles>("Angles", true);
const Property NodeProperties::Scale = VectorProperty<&Node::LocalScale, &Node::SetLocalScale>("Scale");

Tween TweenPosition(Node& node, Vector3 to, float seconds) {
    return TweenProperty(node, NodeProperties::Position, Numbers(to), seconds);
}
// Each puts the target in all three places; the mask picks the one that counts.
Tween TweenPosition(Node& node, Axis axis, float to, float seconds) {
    return TweenProperty(node, NodeProperties::Position, Each(to), seconds, Only(axis));
}
Tween TweenLocalPosition(Node& node, Vector3 to, float seconds) {
    return TweenProperty(node, NodeProperties::LocalPosition, Numbers(to), seconds);
}
Tween TweenLocalPosition(Node& node, Axis axis, float to, float seconds) {
    return TweenProperty(node, NodeProperties::LocalPosition, Each(to), seconds, Only(axis));
}
Tween TweenScale(Node& node, Vector3 to, float seconds) {
    return TweenProperty(node, NodeProperties::Scale, Numbers(to), seconds);
}
Tween TweenScale(Node& node, float to, float seconds) {
    return TweenProperty(node, NodeProperties::Scale, Each(to), seconds);
}
Tween TweenScale(Node& node, Axis axis, float to, float seconds) {
    return TweenProperty(node, NodeProperties::Scale, Each(to), seconds, Only(axis));
}

// The path is built in the first step rather than here, so it starts where the node is at that
// time, even if it moved after this call.
Tween TweenAlong(Node& node, std::vector<Vector3> points, float seconds, int resolution) {
    struct Way {
        std::vector<Vector3> points;
        int resolution;
        std::optional<SmoothPath> path;
    };
    // Shared, so that copies of the callback use the same path and the start is inserted just
    // once.
    const auto way = std::make_shared<Way>(Way{std::move(points), resolution, {}});
    return TweenFloat(0, 1, seconds,
                      [way, moved = Ref<Node>(node)](float done) {
                          // The node is tested in each step before it is used.
                          if (!moved) return;
                          if (!way->path) {
                              way->points.insert(way->points.begin(), moved->Position());
                              way->path.emplace(way->points, way->resolution);
                          }
                          moved->SetPosition(way->path->At(done));
                      })
        .OwnedBy(node);
}

}   // namespace engine
