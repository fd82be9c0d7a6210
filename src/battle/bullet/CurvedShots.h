#pragma once

#include "battle/bullet/ShotLayers.h"

// Shots that steer or are lobbed, without a rigid body.
namespace game::battle {

ENUM(EBezierTarget, Target, Position)

// Flies along its up axis, which bends toward the target the more the nearer it is. It ends at the target, or at the
// place where it last saw it.
class ShotBezier : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void SetTarget(CombatEntity* entity, engine::Node* target) override;
    void Move() override;

    EBezierTarget TargetType = EBezierTarget::Target;   // follows the target, or flies to where it stood

private:
    engine::Ref<engine::Node> _targetTs;
    engine::Vector2 _targetPos;
};
AUTHORED_SHAPE(ShotBezier, TargetType)

// Is lobbed to where its target stood, and marks that place meanwhile.
class ShotParabola : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void SetTarget(CombatEntity* entity, engine::Node* target) override;
    void Move() override;

    float YOffset = 1;   // how far it rises above the higher end
    engine::Vector2 WarningScale{2, 2};

private:
    engine::Vector2 _targetPos, _direction;
    float _totleTime = 0, _timers = 0, _offsetY = 0;
};
AUTHORED_SHAPE(ShotParabola, YOffset, WarningScale)

// What a homing shot follows: a given object, or the closest with a tag.
struct HomingTarget {
    // Returns the target if it is within the radius, or null. Without a target it searches now and then.
    const engine::Node* Follow(const engine::Node& shot);
    void Find(const engine::Node& shot);

    engine::Ref<engine::Node> targetDirect;
    std::string targetFromTag;
    float EngageRadius = 2;
    int RecalculationFPS = 3;   // searches a second

private:
    engine::Ref<engine::Node> _objectToFollow;
    HomingCalc _calc;
};

ENUM(HomingRotation, Tracking, Free)

// Flies straight for homingEngageTime ticks, and then at its target whenever that is within EngageRadius.
class ShotHoming : public ShotBaseColorizable, public HomingTarget {
public:
    void InitialSet() override;
    void SetTarget(CombatEntity* entity, engine::Node* target) override;
    void Move() override;

    bool FollowsVolleyTarget = false;   // instead of targetDirect; a tag finds both camps' monsters
    HomingRotation RotationType = HomingRotation::Tracking;
    float TrackRotationSpeed = 20;
    int homingEngageTime = 0;

private:
    EntityRef _volleyTarget;
    Timer _homingEngage;
    std::optional<engine::Vector2> _lastKnownPos;   // until the shot has turned toward it
};
AUTHORED_SHAPE(ShotHoming, targetDirect, targetFromTag, EngageRadius, RecalculationFPS, FollowsVolleyTarget,
               RotationType, TrackRotationSpeed, homingEngageTime)

}   // namespace game::battle
