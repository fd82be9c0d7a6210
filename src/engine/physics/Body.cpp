#include "engine/physics/Body.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Node.h"

namespace engine {

void Body::AddImpulse(Vector2 impulse) {
    if (!IsKinematic && Mass > 0) Velocity += impulse / Mass;
}

void Body::OnEnabled() { PhysicsWorld::Get().Add(*this); }

void Body::OnDisabled() {
    if (!Object().ShownInTree()) Velocity = {};
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->Remove(*this);
}

}   // namespace engine
