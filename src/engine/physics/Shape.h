#pragma once

#include "engine/math/Vector.h"

#include <optional>

namespace engine {

// A collider's area in the world: a circle if it has a radius, otherwise a turned box. Edges count as inside.
struct Shape {
    Vector2 Center;
    Vector2 Half;         // half the box's size
    Vector2 Axis{1, 0};   // the box's x axis, of length 1
    float Radius = 0;

    static Shape Circle(Vector2 center, float radius) { return {center, {}, {1, 0}, radius}; }
    static Shape Box(Vector2 center, Vector2 size, float angle = 0);

    bool IsCircle() const { return Radius > 0; }
    bool IsEmpty() const { return !(Radius > 0 || (Half.x > 0 && Half.y > 0)); }

    // Half the size of the upright rectangle around it.
    Vector2 Extents() const {
        const float x = std::abs(Axis.x), y = std::abs(Axis.y);
        return {x * Half.x + y * Half.y + Radius, y * Half.x + x * Half.y + Radius};
    }

    bool Contains(Vector2 point) const;
    Vector2 ClosestPoint(Vector2 point) const;
};

namespace detail {
bool OverlapWithBox(const Shape& a, const Shape& b);
}

inline bool Overlap(const Shape& a, const Shape& b) {
    if (!a.IsCircle() || !b.IsCircle()) return detail::OverlapWithBox(a, b);
    return (a.Center - b.Center).LengthSquared() <= (a.Radius + b.Radius) * (a.Radius + b.Radius);
}

// How two overlapping shapes touch: moving `a` by Normal * Depth separates them.
struct Penetration {
    Vector2 Point, Normal;
    float Depth = 0;
};
Penetration Penetrate(const Shape& a, const Shape& b);

// Returns how far `moving` travels along the unit direction before it touches `target`, 0 if they overlap at the start,
// or nullopt if it doesn't within `length`. `moving` is a box, which may have no size.
std::optional<float> Sweep(const Shape& moving, Vector2 direction, float length, const Shape& target);

}   // namespace engine
