#pragma once

#include "battle/bullet/ShotLayers.h"

// Shots that fly along their trajectory.
namespace game::battle {

// The plain straight shot. After a bounce it homes on its next target.
class ShotNonPhysics : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void Move() override;

private:
    void AimAt(engine::Vector2 point);
    void AimAtOwnTarget();
    bool Home();   // returns false if it has nowhere left to go
};
AUTHORED_SHAPE(ShotNonPhysics)

class ShotLinearNonPhysics : public ShotNonPhysics {};
AUTHORED_SHAPE(ShotLinearNonPhysics)

// Flies straight, and never aims or homes.
class ShotSpindrift : public ShotBaseColorizable {
public:
    void Move() override;
};
AUTHORED_SHAPE(ShotSpindrift)

// Weaves from side to side.
class ShotSnake : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void Move() override;

    float OffsetSpeed = 5;    // half waves a second
    float Amplitude = 0.5f;   // the largest sideways step of a frame

private:
    float _offset = 0.5f;   // goes on from flight to flight
    engine::Vector2 _perpendicular;
};
AUTHORED_SHAPE(ShotSnake, OffsetSpeed, Amplitude)

// Slows to a stop, and hits the monsters that it touches again and again.
class ShotRetention : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void Move() override;
    void OnHit(engine::Node& other, engine::Vector2 position, float dmgAddition) override;
    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;
    void OnCollisionEnter(const engine::Collision& collision) override;
    void OnCollisionExit(engine::Collider& other) override { OnTriggerExit(other); }

    float Deceleration = 1;
    float TriggerInterval = 0.5f;   // seconds

private:
    std::vector<engine::Ref<engine::Node>> _contacts;
    float _moveTimer = 0, _targetTimer = 0;
};
AUTHORED_SHAPE(ShotRetention, Deceleration, TriggerInterval)

// Flies out for returnLimit ticks, then back to its fire point.
class ShotBoomerang : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void Move() override;

    float ReturnSpeed = 1.2f;   // a factor
    float returnLimit = 0;
    bool ReturnLimitAutoScale = false;     // divides the limit by the speed
    bool IsStayAtTheTargetPoint = false;   // waits level with the target until it is time to return

private:
    void FlyOut();
    void FlyBack();

    Timer _returnTimer;
    bool _isCanMove = true;
};
AUTHORED_SHAPE(ShotBoomerang, ReturnSpeed, returnLimit, ReturnLimitAutoScale, IsStayAtTheTargetPoint)

// Also tells its skill whom it has left.
class ShotBoomerangDerive : public ShotBoomerang {
public:
    void OnTriggerExit(engine::Collider& other) override;
};
AUTHORED_SHAPE(ShotBoomerangDerive, ReturnSpeed, returnLimit, ReturnLimitAutoScale, IsStayAtTheTargetPoint)

ENUM(AccelType, linear, exponential)

// Gains speed in every frame.
class ShotAccelerating : public ShotNonPhysics {
public:
    void InitialSet() override;
    void Move() override;

    AccelType VelocityCurve = AccelType::linear;
    float AccelFactor = 0;
    float SpeedLimit = 0;   // 0: none

private:
    float _speedOriginal = 0;
};
AUTHORED_SHAPE(ShotAccelerating, VelocityCurve, AccelFactor, SpeedLimit)

// Slows down and speeds up again, Cycles times.
class ShotSpeedWave : public ShotNonPhysics {
public:
    void InitialSet() override;
    void Move() override;

    bool ScaleToSpeed = false;
    engine::Curve WaveForm;
    int WaveAccent = 5;   // at its slowest, the speed is divided by this
    int Cycles = 1;
    int frequency = 1;   // half waves a second

private:
    void Wave();

    int _cycleCounter = -1;
    float _accumulator = 0, _prevPingPong = 0, _speedOriginal = 0;
    bool _cycleFlag = false;
};
AUTHORED_SHAPE(ShotSpeedWave, ScaleToSpeed, WaveForm, WaveAccent, Cycles, frequency)

// Turns once, after ReAngleTime ticks, to Embellish degrees off the x axis, or off the y axis.
class ShotReAngle : public ShotNonPhysics {
public:
    void OnMoved() override;

    bool VerticalOrientation = false;
    int Embellish = 0;
    bool AutoEmbellish = false;   // Embellish swings within the range
    engine::Vector2 AutoEmbellishRange;
    int AutoEmbellishSpeed = 0;
    int ReAngleTime = 0;
};
AUTHORED_SHAPE(ShotReAngle, VerticalOrientation, Embellish, AutoEmbellish, AutoEmbellishRange, AutoEmbellishSpeed,
               ReAngleTime)

}   // namespace game::battle
