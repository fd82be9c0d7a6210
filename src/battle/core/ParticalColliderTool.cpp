#include "battle/core/ParticalColliderTool.h"

#include "engine/core/Clock.h"
#include "engine/scene/Node.h"

#include <limits>

namespace game::battle {

void ParticalColliderTool::OnCreated() {
    if (!Particles) Particles = Object().Get<engine::Particles>();
    if (!Collider) Collider = Object().Get<engine::CircleCollider>();
    if (Collider) _initRadius = std::exchange(Collider->Radius, 0.f);
}

// The first step of each flight sets the radius, so that none begins with the last one's.
void ParticalColliderTool::OnEnabled() { _timer = std::numeric_limits<float>::max(); }

void ParticalColliderTool::OnPhysics() {
    _timer += engine::Clock::FixedDt;
    if (_timer < _interval) return;
    _timer = 0;
    ColliderChange();
}

void ParticalColliderTool::ColliderChange() {
    // A pooled object's references to its own components end with each release.
    if (!Particles) Particles = Object().Get<engine::Particles>();
    if (!Collider) Collider = Object().Get<engine::CircleCollider>();
    if (!Particles || !Collider) return;
    const float lifetime = Particles->StartLifetime.Low();
    if (lifetime > 0)
        Collider->Radius = _initRadius * Particles->SizeOverLifetime.Evaluate(Particles->Time() / lifetime);
}

}   // namespace game::battle
