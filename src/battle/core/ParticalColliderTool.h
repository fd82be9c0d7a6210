#pragma once

#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

namespace game::battle {

// Makes a circle collider grow and shrink with the particles of its effect.
class ParticalColliderTool : public engine::Component {
public:
    // Both are taken from the same object when they are not set.
    engine::Ref<engine::Particles> Particles;
    engine::Ref<engine::CircleCollider> Collider;

    // A lingering shot on the same object calls this, so that the collider is fresh for each of its hits.
    void SetTriggerInterval(float seconds) { _interval = seconds * 0.5f; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnPhysics() override;

private:
    void ColliderChange();

    float _initRadius = 0;
    float _timer = 1, _interval = 0.2f;
};
AUTHORED(ParticalColliderTool, Particles, Collider)

}   // namespace game::battle
