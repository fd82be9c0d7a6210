#pragma once

#include "battle/bullet/CurvedShots.h"
#include "battle/bullet/Explosion.h"

namespace engine {
class Body;
}

// Shots with a rigid body; they get one if their template has none.
namespace game::battle {

// Returns where a throw is after `time` seconds. It arrives after distance / speed.
engine::Vector2 ThrowPosition(engine::Vector2 start, engine::Vector2 target, float speed, float lift, float time);

class ShotPhysics : public ShotBaseColorizable {
public:
    void InitialSet() override;

protected:
    virtual void movement() = 0;   // starts the flight

    engine::Body* body = nullptr;
};

// Keeps its speed and direction. Only a hit ends it.
class ShotLinearPhysics : public ShotPhysics {
public:
    void OnPhysics() override;

protected:
    void movement() override;
};
AUTHORED_SHAPE(ShotLinearPhysics)

// Bounces off solid colliders, and hits only through a trigger.
class ShotBouncyPhysics : public ShotLinearPhysics {
public:
    void OnPhysics() override {}
    void OnCollisionEnter(const engine::Collision&) override {}
};
AUTHORED_SHAPE(ShotBouncyPhysics)

// Gets a push every BurstFrequency ticks.
class ShotBurstPhysics : public ShotPhysics {
public:
    void Move() override;

    int BurstFrequency = 0;
    float InitialBurst = 0;   // a factor on its first speed

protected:
    void movement() override;

private:
    Timer _timer;
    int _prevFrequency = 0;
};
AUTHORED_SHAPE(ShotBurstPhysics, BurstFrequency, InitialBurst)

// Is thrown from its owner to the volley's anchor, or else pushed once and left to a weak gravity.
class ShotGravitational : public ShotPhysics {
public:
    void OnPhysics() override;

    float GravityScale = 1;
    bool CenterMassPivot = false;   // turns toward its velocity
    float PivotRotationSpeed = 0;
    bool IsUseCustomParabola = true;
    float ParabolicSpeed = 4;

protected:
    void movement() override;

private:
    engine::Vector2 _start;
    std::optional<engine::Vector2> _target;
    float _time = 0;
};
AUTHORED_SHAPE(ShotGravitational, GravityScale, CenterMassPivot, PivotRotationSpeed, IsUseCustomParabola,
               ParabolicSpeed)

// Is thrown in an arc that follows its target, and hits it on landing. It needs no collider.
class ShotGravitationalBullet : public ShotPhysics {
public:
    void Move() override;
    void OnHit(engine::Node& other, engine::Vector2 position, float) override {
        ShotPhysics::OnHit(other, position, 0);
    }

    bool IsTrace = false;   // without a target of its own it follows the skill's
    bool IsBulletDirectionAligned = false;
    float ParabolaCoefficientY = 0.5f;
    float ParabolicSpeed = 6;

protected:
    void movement() override;

private:
    void Land();

    engine::Ref<engine::Node> _targetTrans;
    engine::Vector2 _start, _target;
    float _time = 0, _lastDistance = 0, _halfDistance = 0;
};
AUTHORED_SHAPE(ShotGravitationalBullet, IsTrace, IsBulletDirectionAligned, ParabolaCoefficientY, ParabolicSpeed)

// A missile that turns toward its target and pushes itself forward every BurstFrequency ticks.
class ShotHomingInertial : public ShotBaseAnimatable, public HomingTarget {
public:
    ShotHomingInertial() { EngageRadius = 0.1f; }

    void InitialSet() override;
    void Move() override;
    bool IsBursting() const { return _burstTimer.Flag; }

    float TrackRotationSpeed = 0.35f;
    float InitialPush = 0;
    int BurstFrequency = 45;

private:
    engine::Body* _body = nullptr;
    Timer _burstTimer;
};
AUTHORED_ANIMATED_SHOT(ShotHomingInertial, targetDirect, targetFromTag, EngageRadius, RecalculationFPS,
                       TrackRotationSpeed, InitialPush, BurstFrequency)

// The flame of the ShotHomingInertial on its parent.
class BlastMissile : public BlastAnimBase {
public:
    void OnFirst() override;
    void OnFrame() override;

private:
    const ShotHomingInertial* _shotScript = nullptr;
};
AUTHORED(BlastMissile, Frames, frameSkip, blastOnYAxis, blastNeutral, blastOffset)

}   // namespace game::battle
