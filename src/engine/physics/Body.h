#pragma once

#include "engine/physics/Physics.h"

namespace engine {

// A rigid body: the physics step moves its object, which bounces when its solid collider hits another one. It doesn't
// spin, and it loses its velocity when it is hidden.
class Body : public Component {
public:
    Vector2 Velocity;
    float Mass = 1;
    float GravityScale = 1;
    Vector2 Gravity = Physics::Gravity;   // this body's own
    Vector2 CenterOfMass;                 // stored only, since bodies don't spin
    bool IsKinematic = false;             // moves by its velocity alone: no gravity, impulses or bounces

    void AddImpulse(Vector2 impulse);

    void OnEnabled() override;
    void OnDisabled() override;
};
AUTHORED(Body, Velocity, Mass, GravityScale, Gravity, CenterOfMass, IsKinematic)

}   // namespace engine
