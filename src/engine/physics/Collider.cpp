#include "engine/physics/Collider.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Node.h"

namespace engine {
namespace {

Vector2 Flat(const Point& point) { return {float(point.x), float(point.y)}; }

Vector2 CenterOf(const Affine& place, Vector2 offset) {
    const double x = offset.x, y = offset.y;
    return {float(place.Origin.x + place.X.x * x + place.Y.x * y),
            float(place.Origin.y + place.X.y * x + place.Y.y * y)};
}

}   // namespace

void Collider::OnEnabled() {
    for (const Node* node = &Object(); node; node = node->Parent())
        if (node->IsDoomed()) return;
    PhysicsWorld::Get().Add(*this);
}

void Collider::OnDisabled() {
    if (_activation != 0) PhysicsWorld::Get().Remove(*this);
}

Shape BoxCollider::WorldShape() const {
    const Affine& place = Object().WorldPlace();
    const Vector2 x = Flat(place.X);
    const float width = x.Length(), height = Flat(place.Y).Length();
    return {CenterOf(place, Offset),
            {std::abs(Size.x) * width / 2, std::abs(Size.y) * height / 2},
            width > 0 ? x / width : Vector2{1, 0}};
}

Shape CircleCollider::WorldShape() const {
    const Affine& place = Object().WorldPlace();
    const float scale = std::sqrt(std::max(Flat(place.X).LengthSquared(), Flat(place.Y).LengthSquared()));
    return Shape::Circle(CenterOf(place, Offset), std::max(Radius, 0.f) * scale);
}

}   // namespace engine
