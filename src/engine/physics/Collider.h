#pragma once

#include "engine/math/Vector.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <cstdint>
#include <vector>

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

    struct Contact {
        Collider* other;
        uint32_t twin;       // the index of the same contact on the other side
        uint32_t lastStep;   // in which the seeker found it
        bool isTrigger;
        bool isSeeker;
        bool isKnown = false;   // this side has had its enter hook
    };

    uint64_t _activation = 0;   // a new number each time it joins the world; 0 while it is out
    uint32_t _index = 0;        // in the world's list
    uint32_t _foundCount = 0;   // of the contacts in which it is the seeker
    std::vector<Contact> _contacts;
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
