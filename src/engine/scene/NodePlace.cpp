/*
 * Computes world transforms on demand and caches them per object. Setters change only local
 * values, then call Moved or Turned to invalidate the caches below; the next WorldPlace call
 * rebuilds them from the parent down. A move keeps the cached axes, while a turn or scale drops
 * both axes and origin. World rotation and scale are not cached but gathered by climbing the
 * parents.
 */
#include "engine/scene/Node.h"

#include <cmath>
#include <numbers>

// The transforms of scene objects.
namespace engine {
namespace {

Vector3 Times(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

// A parent scale of zero can't be undone, so the value is kept instead of becoming infinite.
float DividedBy(float value, float divisor) { return divisor == 0 ? value : value / divisor; }

// The same turn seen in a mirror: within a mirrored parent, counter-clockwise becomes clockwise.
Rotation Mirrored(const Rotation& rotation, Vector3 scale) {
    // An angle flips when exactly one of the other two axes is negative. With scale (-1, 1, 1),
    // angles (10, 20, 30) become (10, -20, -30).
    const bool x = scale.x < 0, y = scale.y < 0, z = scale.z < 0;
    if (!x && !y && !z) return rotation;
    const Vector3 angles = rotation.Angles();
    return Rotation::FromAngles(
        {y != z ? -angles.x : angles.x, x != z ? -angles.y : angles.y, x != y ? -angles.z : angles.z});
}

}   // namespace

// A node's cached transform is valid only if its parents' are, so the recursion stops at the first invalid one.
void Node::Moved() const {
    if (!_isPlaceKnown) return;
    _isPlaceKnown = false;
    for (const Node& child : _children) child.Moved();
}

void Node::Turned() const {
    // Unknown axes mean that everything below is already invalid, as a child's axes are computed
    // only after its parent's.
    if (!_areAxesKnown) return;
    _areAxesKnown = _isPlaceKnown = false;
    for (const Node& child : _children) child.Turned();
}

const Affine& Node::FindWorldPlace() const {
    const Affine* above = _parent ? &_parent->WorldPlace() : nullptr;
    // Skipped after a mere move, when only the origin below needs new values.
    if (!_areAxesKnown) {
        const auto [x, y, z] = _rotation.Axes();
        const Affine local{Point(x) * double(_scale.x), Point(y) * double(_scale.y), Point(z) * double(_scale.z), {}};
        _worldPlace = above ? *above * local : local;
    }
    _worldPlace.Origin = above ? above->Map(_position) : _position;
    _areAxesKnown = _isPlaceKnown = true;
    return _worldPlace;
}

void Node::SetPosition(Vector3 position) {
    if (!_parent) return SetLocalPosition(position);
    _position = _parent->WorldPlace().MapBack(position);
    Moved();
}

void Node::SetLocalPosition(Vector3 position) {
    _position = position;
    if (_parent) return Moved();
    // A root's world origin is its local position, so it is patched in place; only the children
    // need invalidating.
    _worldPlace.Origin = position;
    for (const Node& child : _children) child.Moved();
}

Rotation Node::WorldRotation() const {
    Rotation rotation = _rotation;
    for (const Node* above = _parent; above; above = above->_parent)
        rotation = above->_rotation * Mirrored(rotation, above->_scale);
    return rotation;
}

void Node::SetWorldRotation(const Rotation& rotation) {
    // Undoes WorldRotation in reverse: first the parent's turn is removed, then the mirroring,
    // which is its own inverse.
    SetLocalRotation(_parent ? Mirrored(_parent->WorldRotation().Inverse() * rotation, _parent->WorldScale())
                             : rotation);
}

void Node::SetLocalRotation(const Rotation& rotation) {
    _rotation = rotation;
    Turned();
}

Vector3 Node::WorldScale() const {
    Vector3 scale = _scale;
    for (const Node* above = _parent; above; above = above->_parent) scale = Times(scale, above->_scale);
    return scale;
}

void Node::SetWorldScale(Vector3 scale) {
    const Vector3 above = _parent ? _parent->WorldScale() : Vector3{1, 1, 1};
    SetLocalScale({DividedBy(scale.x, above.x), DividedBy(scale.y, above.y), DividedBy(scale.z, above.z)});
}

void Node::SetLocalScale(Vector3 scale) {
    _scale = scale;
    Turned();
}

void Node::ResetLocal() {
    _position = {};
    _rotation = {};
    _scale = {1, 1, 1};
    Turned();
}

// With the y axis as upright as it can be.
void Node::SetForward(Vector3 direction) {
    // Too short to give a direction, so the rotation stays as it is.
    if (direction.Length() < ShortestLength) return;
    constexpr float degrees = 180 / std::numbers::pi_v<float>;
    // The length within the xz plane gives the pitch. Direction (1, 0, 0) yields angles (0, 90,
    // 0), and straight up (0, 1, 0) yields (-90, 0, 0).
    const float level = std::sqrt(direction.x * direction.x + direction.z * direction.z);
    SetAngles({-std::atan2(direction.y, level) * degrees, std::atan2(direction.x, direction.z) * degrees, 0});
}

}   // namespace engine
