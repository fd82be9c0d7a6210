#pragma once

#include "engine/math/Vector.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <cstdint>

namespace engine {

// An area that touches other colliders and is found by the queries of Physics.h. It follows its object's world
// position, turn and absolute scale, and all its fields may change at any time. A size of 0 touches nothing.
//
// Two colliders touch when their objects' layers meet (Physics::LayerMask). After each physics step the active
// components of both objects get OnTriggerEnter and OnTriggerExit if either collider is a trigger, and otherwise
// OnCollisionEnter and OnCollisionExit. When a collider is disabled, hidden or destroyed, the other side gets the exit
// inside that call and its own side gets none.
class Collider : public Component {
public:
    Vector2 Offset;
    bool IsTrigger = false;
    float Bounciness = 0;   // the share of its speed that a Body keeps when it bounces

    virtual Shape WorldShape() const = 0;

    // Returns the point itself if it is inside. Works on hidden and disabled colliders too.
    Vector2 ClosestPoint(Vector2 point) const { return WorldShape().ClosestPoint(point); }
    bool Contains(Vector2 point) const { return WorldShape().Contains(point); }

    // A derived class that overrides these must call them.
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDoomed() override { OnDisabled(); }

private:
    friend class PhysicsWorld;

    int32_t _index = -1;   // in the world's list, while it takes part
    int32_t _contactCount = 0;
};

class BoxCollider : public Collider {
public:
    Vector2 Size{1, 1};

    Shape WorldShape() const override;
};
AUTHORED(BoxCollider, Size, Offset, IsTrigger, Bounciness)

// Its radius grows with the larger of the object's x and y scale.
class CircleCollider : public Collider {
public:
    float Radius = 0.5f;

    Shape WorldShape() const override;
};
AUTHORED(CircleCollider, Radius, Offset, IsTrigger, Bounciness)

// A contact of two solid colliders, as one side sees it.
struct Collision {
    Collider& Other;
    Vector2 Point;    // in the world
    Vector2 Normal;   // of length 1, pointing from the other collider towards this side
};

}   // namespace engine
