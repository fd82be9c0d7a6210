/*
 * Launches and flies shots that have a rigid body. For the ShotPhysics family InitialSet finds or
 * adds the body and then calls movement, which uses it unchecked to start the flight. After that
 * some shots are driven by velocity or impulses, while thrown ones are placed by ThrowPosition
 * from the time since their launch. Shots are reused, so each start has to reset the timers and
 * targets of the last flight.
 */
#include "battle/bullet/PhysicsShots.h"

#include "battle/bullet/NewBulletGroup.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/BaseSkill.h"
#include "engine/physics/Body.h"
#include "engine/render/SpriteRenderer.h"

namespace game::battle {

using engine::Body;
using engine::Clock;
using engine::Node;
using engine::Vector2;

namespace {

Body& BodyOf(Node& shot) {
    if (Body* body = shot.Get<Body>()) return *body;
    Body& added = shot.Add<Body>();
    // An added body must not make the shot fall. A body from the template keeps its own gravity
    // here.
    added.GravityScale = 0;
    return added;
}

}   // namespace

Vector2 ThrowPosition(Vector2 start, Vector2 target, float speed, float lift, float time) {
    const float distance = Distance(start, target);
    speed = std::abs(speed);
    if (speed == 0) return start;
    // The height term is 0 at the start and at distance / speed, and largest halfway. With
    // distance 6, speed 3 and lift 0.5 the throw takes 2 seconds; after 1 it is 3 units along and
    // 3 above the line. Later the term is negative, so callers have to stop the throw themselves.
    return start + (target - start).Normalized() * (time * speed) +
           Vector2{0, lift * distance * time * (distance / speed - time)};
}

void ShotPhysics::InitialSet() {
    ShotBaseColorizable::InitialSet();
    body = &BodyOf(Object());
    movement();
}

void ShotLinearPhysics::OnPhysics() {
    scaledSpeed = ShotSpeed * scale;
    // Set anew in each physics step, so a change of speed or scale takes effect and a knock
    // doesn't last.
    if (body) body->Velocity = Trajectory * scaledSpeed;
}

void ShotLinearPhysics::movement() { body->Velocity = Trajectory * ShotSpeed; }

void ShotBurstPhysics::Move() {
    if (!body) return;
    // A frequency that changes in flight starts a new interval, instead of being measured against
    // ticks already counted.
    if (std::exchange(_prevFrequency, BurstFrequency) != BurstFrequency) _timer.Reset();
    if (_timer.Run(float(BurstFrequency))) body->AddImpulse(Trajectory * (scaledSpeed / 10));
}

void ShotBurstPhysics::movement() {
    _timer.Reset();
    body->Velocity = Trajectory * (ShotSpeed * InitialBurst);
}

void ShotGravitational::OnPhysics() {
    if (CenterMassPivot && body)
        Object().SetWorldRotation(
            CalcObject::VectorToRotationSlerp(Object().WorldRotation(), body->Velocity, PivotRotationSpeed));
    if (!IsUseCustomParabola) return;
    // A parabola without a skill or an anchor at launch ends in its first physics step.
    if (!_target) return RePoolOrDestroy();
    _time += Clock::Dt();
    MoveTo(ThrowPosition(_start, *_target, ParabolicSpeed, 2, _time));
    // A long throw comes down too steeply to be seen near its target.
    const bool isDown = _time * std::abs(ParabolicSpeed) >= Distance(_start, *_target);
    // At speed 4 a target 6 away is due after 1.5 seconds. From then on the shot is put right on
    // it, so the distance check below is sure to end it.
    if (isDown) MoveTo(*_target);
    if (Distance(PlanePosition(), *_target) < 0.2f) RePoolOrDestroy();
}

void ShotGravitational::movement() {
    body->IsKinematic = false;
    body->GravityScale = IsUseCustomParabola ? 0 : GravityScale;
    if (!IsUseCustomParabola) {
        body->Gravity = {0, -1};
        // The sideways 8 goes to the side of the trajectory: (-1, 0) at speed 10 gives (-18, 5). A
        // trajectory straight up counts as right.
        body->AddImpulse(Trajectory * ShotSpeed + Vector2{Trajectory.x < 0 ? -8.f : 8.f, 5});
        return;
    }
    _time = 0;
    _target.reset();
    if (!Skill() || !BulletGroup()->TargetPos) return;
    _target = BulletGroup()->TargetPos->Plane();
    _start = Skill()->Owner->AtkPoint().Plane();
    MoveTo(_start);
}

void ShotGravitationalBullet::Move() {
    // A monster that has gone back to its pool must not be hit in its next life.
    if (_targetTrans && (IsOffBoard(*_targetTrans) || !_targetTrans->ShownInTree())) _targetTrans = nullptr;
    // Without the node the last known position stays the goal. The shot still comes down there,
    // but Land then hits nothing.
    if (_targetTrans) _target = _targetTrans->Position().Plane();
    _time += Clock::Dt();
    const Vector2 before = PlanePosition();
    MoveTo(ThrowPosition(_start, _target, ParabolicSpeed, ParabolaCoefficientY, _time));
    // While the clock stands still there is no step, and so no direction to turn to.
    if (IsBulletDirectionAligned && Clock::Dt() > 0) SetTurn(Object(), engine::AngleTo(before, PlanePosition()));

    const float distance = Distance(PlanePosition(), _target);
    // A throw that is shorter than a few steps never comes nearer.
    const bool isOverdue = _time * std::abs(ParabolicSpeed) > Distance(_start, _target) + 0.5f;
    // A high arc can first carry the shot away from its target, so distances count only below half
    // of the greatest one. With a greatest of 10, the steps 4, 1, 2 land it at the 2, the first
    // that is farther than the one before.
    _halfDistance = std::max(_halfDistance, distance);
    if (distance > _lastDistance || isOverdue) return Land();
    if (distance < _halfDistance * 0.5f) _lastDistance = distance;
}

void ShotGravitationalBullet::movement() {
    body->IsKinematic = false;
    body->GravityScale = 0;
    _time = _halfDistance = 0;
    _lastDistance = 999999;
    _start = _target = Emitter->Position().Plane();
    MoveTo(_start);
    _targetTrans = nullptr;
    if (!Skill()) return;

    if (BulletGroup()->TargetPos) _target = BulletGroup()->TargetPos->Plane();
    // The fire script's own target goes before the skill's, which is used only with IsTrace and
    // while it can be attacked. With neither, the throw goes to the fixed anchor.
    Node* own = FiringScript->Target();
    const CombatEntity* shared = IsTrace ? Skill()->Target.Get() : nullptr;
    if (own && !IsOffBoard(*own))
        _targetTrans = own;
    else if (shared && !shared->IsDead() && shared->CanBeAttacked)
        _targetTrans = shared->EntityObj;
}

void ShotGravitationalBullet::Land() {
    RePoolOrDestroy();
    if (_targetTrans) OnHit(*_targetTrans, _target, 0);
}

void ShotHomingInertial::InitialSet() {
    _burstTimer.Reset();
    _body = &BodyOf(Object());
    _body->AddImpulse(Trajectory * (ShotSpeed / 10 * InitialPush));
    ShotBaseAnimatable::InitialSet();
    Find(Object());
}

void ShotHomingInertial::Move() {
    if (const Node* target = Follow(Object())) {
        const Vector2 way = target->Position().Plane() - PlanePosition();
        Object().SetWorldRotation(CalcObject::VectorToRotationSlerp(Object().WorldRotation(), way, TrackRotationSpeed));
    }
    // Pushes along the missile's own heading, not straight at the target. The speed it already has
    // remains, so it swings round in curves.
    if (_burstTimer.Run(float(BurstFrequency)) && _body)
        _body->AddImpulse(engine::DirectionOf(TurnOf(Object())) * (ShotSpeed / 5));
}

void BlastMissile::OnFirst() {
    _shotScript = Object().Above<ShotHomingInertial>();
    if (auto* flame = Object().Get<engine::SpriteRenderer>(); flame && _shotScript) {
        flame->Layer = _shotScript->sortLayer;
        // One order below the missile, so the flame is drawn behind it.
        flame->SortingOrder = _shotScript->sortOrder - 1;
    }
    BlastAnimBase::OnFirst();
}

void BlastMissile::OnFrame() {
    // Set before the base class runs its frame, so that it works with the missile's current burst
    // state.
    trigger = _shotScript && _shotScript->IsBursting();
    BlastAnimBase::OnFrame();
}

}   // namespace game::battle
