#include "battle/bullet/StraightShots.h"

#include "battle/core/LayerUtility.h"
#include "battle/core/ParticalColliderTool.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/math/Numbers.h"
#include "engine/physics/Collider.h"

#include <numbers>

namespace game::battle {

using engine::Clock;
using engine::Node;
using engine::Vector2;

void ShotNonPhysics::InitialSet() {
    ShotBaseColorizable::InitialSet();
    if (IsSetAdvance || IsTowardsTargetsAlways) AimAtOwnTarget();
}

void ShotNonPhysics::Move() {
    if (!IsTowardsTarget || Home()) MoveBy(Trajectory * (scaledSpeed * Clock::Dt()));
}

void ShotNonPhysics::AimAt(Vector2 point) {
    const float angle = engine::AngleTo(PlanePosition(), point);
    Trajectory = engine::DirectionOf(angle);
    if (rotationSpeed <= 0) SetTurn(Object(), angle);
}

void ShotNonPhysics::AimAtOwnTarget() {
    if (TowardsTargetAlways && !TowardsTargetAlways->ShownInTree()) TowardsTargetAlways = nullptr;
    if (!TowardsTargetAlways) return;
    AimAt(TowardsTargetAlways->Position().Plane());

    const CombatEntity* target = MonoComponent::EntityOf(*TowardsTargetAlways);
    if (!target || target->IsDead() || !target->IsActive) return;
    if (const auto lead = LeadPoint(*target, Object().Position(), Trajectory, AdvanceShotSpeed)) AimAt(lead->Plane());
}

bool ShotNonPhysics::Home() {
    if (TowardsTarget && !IsOffBoard(*TowardsTarget) &&
        Distance(TowardsTarget->Position().Plane(), PlanePosition()) >= 0.5f)
        return AimAt(TowardsTarget->Position().Plane()), true;
    TowardsTarget = nullptr;
    IsTowardsTarget = false;
    if (!std::exchange(IsTowardsPlayer, false) || PerformCatapultAction(true)) return true;
    RePoolOrDestroy();
    return false;
}

void ShotSpindrift::Move() { MoveBy(Trajectory * (scaledSpeed * Clock::Dt())); }

void ShotSnake::InitialSet() {
    ShotBaseColorizable::InitialSet();
    _perpendicular = Trajectory.Perpendicular();
}

void ShotSnake::Move() {
    // The sideways step is per frame, so it needs its own stop while the game is paused.
    if (Clock::Dt() == 0) return;
    _offset += Clock::Dt() * OffsetSpeed;
    MoveBy(Trajectory * (scaledSpeed * Clock::Dt()) +
           _perpendicular * (Amplitude * std::sin(std::numbers::pi_v<float> * _offset)));
}

void ShotRetention::InitialSet() {
    ShotBaseColorizable::InitialSet();
    _contacts.clear();
    _moveTimer = _targetTimer = 0;
    if (auto* growth = Object().Get<ParticalColliderTool>()) growth->SetTriggerInterval(TriggerInterval);
}

void ShotRetention::Move() {
    _moveTimer += Clock::Dt();
    MoveBy(Trajectory * (std::max(ShotSpeed - _moveTimer * Deceleration, 0.f) * Clock::Dt()));

    _targetTimer += Clock::Dt();
    if (_targetTimer <= TriggerInterval) return;
    _targetTimer = 0;
    // A hit can kill, which ends the contact.
    for (const engine::Ref<Node>& other : std::vector(_contacts))
        if (other) OnHit(*other, PlanePosition(), 0);
}

void ShotRetention::OnHit(Node& other, Vector2, float) {
    if (CombatEntity* target = OnHitCheck(other)) Skill()->OnCollisionEnter(*Skill()->Owner, *target, 0, CritType);
}

void ShotRetention::OnTriggerEnter(engine::Collider& other) {
    if (other.Object().Layer() == LayerUtility::MonsterLayer()) _contacts.push_back(other.Object());
}

void ShotRetention::OnTriggerExit(engine::Collider& other) { std::erase(_contacts, engine::Ref<Node>(other.Object())); }

void ShotRetention::OnCollisionEnter(const engine::Collision& collision) { OnTriggerEnter(collision.Other); }

void ShotBoomerang::InitialSet() {
    ShotBaseColorizable::InitialSet();
    _returnTimer.Reset();
    _isCanMove = true;
}

void ShotBoomerang::Move() {
    if (_returnTimer.Flag)
        FlyBack();
    else
        FlyOut();
}

void ShotBoomerang::FlyOut() {
    if (_isCanMove) MoveBy(Trajectory * (scaledSpeed * Clock::Dt()));
    _returnTimer.RunOnce(ReturnLimitAutoScale ? returnLimit / scaledSpeed : returnLimit);

    const CombatEntity* target = IsStayAtTheTargetPoint && Skill() ? Skill()->FirstSkillTarget() : nullptr;
    if (target && !target->IsDead() && std::abs(PlanePosition().y - target->Position().y) <= 0.2f * Clock::TimeScale())
        _isCanMove = false;
}

void ShotBoomerang::FlyBack() {
    if (!Emitter) return RePoolOrDestroy();
    const Vector2 home = Emitter->Position().Plane();
    MoveTo(MoveToward(PlanePosition(), home, Clock::Dt() * scaledSpeed * ReturnSpeed));
    if (Distance(PlanePosition(), home) < 0.1f) RePoolOrDestroy();
}

void ShotBoomerangDerive::OnTriggerExit(engine::Collider& other) {
    CombatEntity* left = MonoComponent::EntityOf(other.Object());
    if (!left || !Skill()) return;
    CombatEntity& owner = *Skill()->Owner;
    if ((owner.Type == EntityType::HERO && left->IsMonster()) || (owner.IsMonster() && left->Type == EntityType::HERO))
        Skill()->OnCollisionLeave(owner, *left);
}

void ShotAccelerating::InitialSet() {
    ShotNonPhysics::InitialSet();
    _speedOriginal = ShotSpeed;
}

void ShotAccelerating::Move() {
    if (Clock::Dt() > 0)
        ShotSpeed += AccelFactor * scale * (VelocityCurve == AccelType::linear ? _speedOriginal : ShotSpeed);
    if (SpeedLimit != 0) ShotSpeed = std::min(ShotSpeed, SpeedLimit);
    ShotNonPhysics::Move();
}

void ShotSpeedWave::InitialSet() {
    ShotNonPhysics::InitialSet();
    _cycleCounter = -1;
    _accumulator = _prevPingPong = 0;
    _cycleFlag = false;
    _speedOriginal = ShotSpeed;
}

void ShotSpeedWave::Move() {
    if (_cycleCounter < Cycles) Wave();
    ShotNonPhysics::Move();
}

void ShotSpeedWave::Wave() {
    _accumulator += Clock::Dt() * scale * float(frequency) * (ScaleToSpeed ? _speedOriginal / 25 : 1);
    const float pingPong = TriangleWave(_accumulator);
    const float slowest = _speedOriginal / float(std::max(WaveAccent, 1));
    ShotSpeed = engine::SmoothStep(_speedOriginal - slowest, slowest + 0.001f, WaveForm.Evaluate(pingPong));

    if (pingPong > _prevPingPong && !std::exchange(_cycleFlag, true)) ++_cycleCounter;
    if (pingPong < _prevPingPong) _cycleFlag = false;
    _prevPingPong = pingPong;
}

void ShotReAngle::OnMoved() {
    if (!Emitter) return;
    if (AutoEmbellish) {
        const float swing = TriangleWave(Clock::Ticks60() * float(Clock::Time()) * float(AutoEmbellishSpeed));
        Embellish = engine::ToInt(engine::Lerp(AutoEmbellishRange.x, AutoEmbellishRange.y, swing));
    }
    if (!OnEventTimerOnce(ReAngleTime)) return;

    const float axis = VerticalOrientation ? 90 : 0;
    float angle = axis + float(engine::FullTurn(TurnOf(*Emitter) - axis) < 180 ? -Embellish : Embellish);
    if (Emitter->WorldScale().x < 0) angle -= 180;
    Trajectory = engine::DirectionOf(angle);
    SetTurn(Object(), angle);
}

}   // namespace game::battle
