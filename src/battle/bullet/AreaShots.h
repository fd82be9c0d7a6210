#pragma once

#include "battle/bullet/ShotLayers.h"
#include "battle/entity/EntityList.h"

// Shots that stay where they are.
namespace game::battle {

// Hits whoever enters it and fits the skill's TargetType, and tells the skill who leaves. Its clock counts both frames
// and physics steps, so it lasts half of its FlyTime; from 999 on it lasts until its trap skill is removed.
class ShootArea : public ShotCollFlux {
public:
    void InitialSet() override;
    bool KeepsLayer() const override { return OverrideLayer; }
    void OnHit(engine::Node& other, engine::Vector2 position, float dmgAddition) override;
    void RePoolOrDestroy() override;

    void Move() override;
    void OnDisabled() override;
    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;
    void OnCollisionEnter(const engine::Collision& collision) override;
    void OnCollisionExit(engine::Collider& other) override { OnTriggerExit(other); }

    bool OverrideLayer = false;   // keeps its template's physics layer
    bool FollowOwner = false;     // stays on its owner, and ends with him

protected:
    void OnOutBounds() override;

private:
    CombatEntity* CheckParam(const engine::Node& other) const;   // returns null for those who don't count
    void Remember(const engine::Node& other);

    EntityList _entities;   // who is inside
    engine::Subscription _trapFinished;
    float _age = 0;
};
AUTHORED_FLUX_SHOT(ShootArea, OverrideLayer, FollowOwner)

// Also sets off the "Attack" animations of its owner's parts.
class ShotSpike : public ShootArea {
public:
    void InitialSet() override;
};
AUTHORED_FLUX_SHOT(ShotSpike, OverrideLayer, FollowOwner)

// Is as large as the screen.
class ShotScreenFrozen : public ShootArea {
public:
    void InitialSet() override;
};
AUTHORED_FLUX_SHOT(ShotScreenFrozen, OverrideLayer, FollowOwner)

// Hits each pirate and monster that it touches once, of either camp.
class ShotExplode : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void OnHit(engine::Node& other, engine::Vector2 position, float dmgAddition) override;

    int OverrideLayer = -1;

private:
    EntityList _targets;
};
AUTHORED_SHAPE(ShotExplode, OverrideLayer)

}   // namespace game::battle
