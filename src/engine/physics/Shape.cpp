/*
 * Does the geometry of circles and turned boxes: containment, overlap, the shortest way apart and
 * the distance a moving box travels to a target. Cases with a circle are split off first and
 * solved in the box's own axes, where the box is upright and clamping gives its nearest point. Two
 * boxes are compared by their projections onto the four axes of their sides. Overlap, penetration
 * and sweep share these projections, so they agree on where a box ends.
 */
#include "engine/physics/Shape.h"

#include "engine/math/Rotation.h"

#include <array>
#include <limits>

namespace engine {
namespace {

// The axis has length 1, so distances stay the same and ToWorld reverses this exactly but for
// rounding.
Vector2 ToLocal(const Shape& box, Vector2 offset) {
    return {Dot(offset, box.Axis), Dot(offset, box.Axis.Perpendicular())};
}
Vector2 ToWorld(const Shape& box, Vector2 offset) { return box.Axis * offset.x + box.Axis.Perpendicular() * offset.y; }
Vector2 Clamped(Vector2 point, Vector2 half) {
    return {std::clamp(point.x, -half.x, half.x), std::clamp(point.y, -half.y, half.y)};
}

// How far a box reaches from its centre along a unit axis.
float Reach(const Shape& box, Vector2 axis) {
    // For half sizes 2 and 1 and an axis at 45 degrees, this gives 0.71 * 2 + 0.71 * 1, about 2.1.
    const Vector2 local = ToLocal(box, axis);
    return std::abs(local.x) * box.Half.x + std::abs(local.y) * box.Half.y;
}

// Two boxes are apart exactly if they are apart along one of these.
std::array<Vector2, 4> AxesOf(const Shape& a, const Shape& b) {
    return {b.Axis, b.Axis.Perpendicular(), a.Axis, a.Axis.Perpendicular()};
}

bool CircleTouches(const Shape& circle, const Shape& box) {
    const Vector2 local = ToLocal(box, circle.Center - box.Center);
    // A centre inside the box is its own nearest point, so the distance is 0 and it touches.
    return (local - Clamped(local, box.Half)).LengthSquared() <= circle.Radius * circle.Radius;
}

Penetration PenetrateByCircle(const Shape& circle, const Shape& other) {
    // The other shape is treated as a core with a radius around it. A box made by Box() has radius
    // 0, so one formula serves both.
    const Vector2 core = other.IsCircle() ? other.Center : other.ClosestPoint(circle.Center);
    const Vector2 away = circle.Center - core;
    // A shorter distance gives no dependable direction and could divide by zero.
    if (const float distance = away.Length(); distance >= ShortestLength) {
        const Vector2 normal = away / distance;
        return {core + normal * other.Radius, normal, circle.Radius + other.Radius - distance};
    }
    if (other.IsCircle()) return {core, {0, 1}, circle.Radius + other.Radius};
    // The centre is inside the box: out through the nearest side.
    const Vector2 local = ToLocal(other, circle.Center - other.Center);
    const float depthX = other.Half.x - std::abs(local.x), depthY = other.Half.y - std::abs(local.y);
    // The sign is copied rather than computed, so a centre exactly in the middle still gets a side
    // and not a zero normal. With half sizes 2 and 1 and a centre at (1.5, 0.2), the depths are
    // 0.5 and 0.8, so the way out is to the right.
    const Vector2 side =
        depthX < depthY ? Vector2{std::copysign(1.f, local.x), 0} : Vector2{0, std::copysign(1.f, local.y)};
    const Vector2 normal = ToWorld(other, side);
    const float depth = std::min(depthX, depthY);
    // The centre has to reach the side and then go on by the radius before the circle is clear.
    return {circle.Center + normal * depth, normal, depth + circle.Radius};
}

// The distances between which a moving point is inside all the bands it was narrowed by.
struct Interval {
    float enter = 0, leave = 0;

    // The band reaches from -reach to reach; the point starts at `start` and moves by `speed` for each unit.
    void Narrow(float start, float speed, float reach) {
        // A point that moves along the band neither enters nor leaves it. If it starts outside, a
        // leave of -1 makes the interval empty, since enter is at least 0.
        if (std::abs(speed) < 1e-9f) {
            if (std::abs(start) > reach) leave = -1;
            return;
        }
        // From -5 with speed 1 and a reach of 2, the band is entered at 3 and left at 7. A
        // negative speed swaps the two, hence the minimum and maximum.
        const float first = (-reach - start) / speed, second = (reach - start) / speed;
        enter = std::max(enter, std::min(first, second));
        leave = std::min(leave, std::max(first, second));
    }
    std::optional<float> Enter() const { return enter <= leave ? std::optional(enter) : std::nullopt; }
};

// Seen from the box, the circle's centre moves backwards towards the box grown by the radius: two rectangles and four
// round corners.
std::optional<float> SweepToCircle(const Shape& box, Vector2 direction, float length, const Shape& circle) {
    const Vector2 start = ToLocal(box, circle.Center - box.Center), way = -ToLocal(box, direction);
    const float radius = circle.Radius;
    std::optional<float> nearest;
    const auto consider = [&](std::optional<float> distance) {
        // Until something is found, the length is the limit, so hits beyond it are dropped here.
        if (distance && *distance <= nearest.value_or(length)) nearest = distance;
    };
    // Each rectangle is grown along one axis only. Growing one along both would add square corners
    // that the circle doesn't reach.
    for (const Vector2 half : {box.Half + Vector2{radius, 0}, box.Half + Vector2{0, radius}}) {
        Interval interval{0, length};
        interval.Narrow(start.x, way.x, half.x);
        interval.Narrow(start.y, way.y, half.y);
        consider(interval.Enter());
    }
    for (const Vector2 sign : {Vector2{1, 1}, Vector2{1, -1}, Vector2{-1, 1}, Vector2{-1, -1}}) {
        const Vector2 toCorner = Vector2{box.Half.x * sign.x, box.Half.y * sign.y} - start;
        // The way has length 1, so these are the distance to the corner's level and the distance
        // at which the path passes it. With a radius of 5, 10 along and 3 beside, contact comes at
        // 10 - 4 = 6.
        const float along = Dot(toCorner, way), beside = Dot(toCorner, way.Perpendicular());
        if (along >= 0 && std::abs(beside) <= radius)
            consider(std::max(along - std::sqrt(radius * radius - beside * beside), 0.f));
    }
    return nearest;
}

}   // namespace

Shape Shape::Box(Vector2 center, Vector2 size, float angle) {
    return {center, {std::abs(size.x) / 2, std::abs(size.y) / 2}, DirectionOf(angle)};
}

bool Shape::Contains(Vector2 point) const {
    if (IsCircle()) return (point - Center).LengthSquared() <= Radius * Radius;
    const Vector2 local = ToLocal(*this, point - Center);
    // A box without size contains nothing, not even its centre; ClosestPoint then clamps to the
    // centre.
    return !IsEmpty() && std::abs(local.x) <= Half.x && std::abs(local.y) <= Half.y;
}

Vector2 Shape::ClosestPoint(Vector2 point) const {
    if (Contains(point)) return point;
    if (IsCircle()) return Center + (point - Center).Normalized() * Radius;
    return Center + ToWorld(*this, Clamped(ToLocal(*this, point - Center), Half));
}

bool detail::OverlapWithBox(const Shape& a, const Shape& b) {
    if (a.IsEmpty() || b.IsEmpty()) return false;
    if (a.IsCircle()) return CircleTouches(a, b);
    if (b.IsCircle()) return CircleTouches(b, a);
    // One axis with a gap is enough to stop. The negated comparison also counts not-a-number as
    // apart.
    for (const Vector2 axis : AxesOf(a, b))
        if (!(std::abs(Dot(a.Center - b.Center, axis)) <= Reach(a, axis) + Reach(b, axis))) return false;
    return true;
}

Penetration Penetrate(const Shape& a, const Shape& b) {
    if (a.IsCircle()) return PenetrateByCircle(a, b);
    if (b.IsCircle()) {
        // The swapped call pushes b out of a, so only the normal has to turn round.
        const Penetration reversed = PenetrateByCircle(b, a);
        return {reversed.Point, -reversed.Normal, reversed.Depth};
    }
    // The point goes from the centre of a to b, back to a and again to b, which draws it towards
    // the area they share and leaves it on b.
    Penetration least{b.ClosestPoint(a.ClosestPoint(b.ClosestPoint(a.Center))), {}, std::numeric_limits<float>::max()};
    for (const Vector2 axis : AxesOf(a, b)) {
        const float apart = Dot(a.Center - b.Center, axis);
        // With reaches of 2 and 1 and centres 2.5 apart, the depth is 0.5. The smallest over all
        // axes is the shortest way out, and its axis is turned to point from b to a.
        const float depth = Reach(a, axis) + Reach(b, axis) - std::abs(apart);
        if (depth < least.Depth) least = {least.Point, apart < 0 ? -axis : axis, depth};
    }
    return least;
}

std::optional<float> Sweep(const Shape& moving, Vector2 direction, float length, const Shape& target) {
    if (target.IsEmpty()) return std::nullopt;
    // The overlap is tested first, because SweepToCircle looks only for entries from outside.
    if (target.IsCircle())
        return CircleTouches(target, moving) ? 0.f : SweepToCircle(moving, direction, length, target);
    Interval interval{0, length};
    // The moving box shrinks to its centre and the target's bands grow by its reach. The boxes
    // touch once that point is inside all four bands at the same time.
    for (const Vector2 axis : AxesOf(moving, target))
        interval.Narrow(Dot(moving.Center - target.Center, axis), Dot(direction, axis),
                        Reach(moving, axis) + Reach(target, axis));
    return interval.Enter();
}

}   // namespace engine
