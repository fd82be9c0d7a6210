#include "battle/bullet/ShotLayers.h"

#include "battle/bullet/Explosion.h"
#include "battle/bullet/GlobalShotManager.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"

namespace game::battle {

using engine::Clock;
using engine::SharedRandom;

namespace {

int TenthsOf(float value) { return engine::RoundEven((value + 0.00001f) * 10); }

}   // namespace

void ShotCollFlux::InitialSet() {
    coll = Object().Get<engine::Collider>();
    if (ColliderFlux && coll) coll->SetEnabled(false);
    ShotBase::InitialSet();
}

void ShotCollFlux::UpdateLook() {
    if (!ColliderFlux || !coll) return;
    const GlobalShotManager& global = GlobalShotManager::Instance();
    if (const engine::Node* center = global.StaticCollTransform.Get())
        coll->SetEnabled(PlaneDistance(Object().Position(), center->Position()) < global.StaticCollRadius);
}

void ShotBullet::UpdateLook() {
    lastPosition = PlanePosition();
    ShotCollFlux::UpdateLook();
}

void ShotBullet::OnLate() {
    newPosition = PlanePosition();
    Direction = {newPosition.x >= lastPosition.x ? 1.f : -1.f, newPosition.y >= lastPosition.y ? 1.f : -1.f};
}

void ShotBullet::OnCollisionEnter(const engine::Collision& collision) {
    ShotBase::OnCollisionEnter(collision);
    engine::Node& other = collision.Other.Object();
    if (!CollisionFilter::collisionAccepted(other.Layer(), CollisionList) || CalcObject::IsOutBounds(collision.Point))
        return;
    const float angle = ExplosionRotation ? engine::AngleTo(lastPosition, newPosition) : 0;
    CollisionFilter::setExplosion(Explosion, ParentExplosion, &other, collision.Point, angle, Object());
}

void ShotBaseAnimatable::InitialSet() {
    ShotBullet::InitialSet();
    _anim = BasicAnimation(rend, Frames, RandomStartFrame ? SharedRandom().Range(0, int(Frames.size()) - 1) : 0);
}

void ShotBaseAnimatable::UpdateLook() {
    ShotBullet::UpdateLook();
    _anim.Animate(FrameSkip);
}

float ShotBaseScalable::Pulse::Step(float from, float to) {
    if (Tenths == TenthsOf(IsForward ? to : from)) IsForward = !IsForward;
    const int goal = TenthsOf(IsForward ? to : from);
    Tenths += (goal > Tenths) - (goal < Tenths);
    return float(Tenths) / 10;
}

void ShotBaseScalable::InitialSet() {
    ShotBaseAnimatable::InitialSet();
    if (!EnableScaling) return;
    _counter = 0;
    _scaleX = {TenthsOf(Object().LocalScale().x)};
    _scaleY = {TenthsOf(Object().LocalScale().y)};
    Object().SetLocalScale({float(_scaleX.Tenths) / 10, float(_scaleY.Tenths) / 10, 1});
}

void ShotBaseScalable::UpdateLook() {
    ShotBaseAnimatable::UpdateLook();
    if (!EnableScaling || ++_counter % (16 - std::clamp(ScaleSpeed, 1, 15)) != 0) return;
    Object().SetLocalScale({_scaleX.Step(XFrom, XTo), _scaleY.Step(YFrom, YTo), 1});
}

void ShotBaseRotatable::InitialSet() {
    ShotBaseScalable::InitialSet();
    _rotationTimer.Reset();
    if (RandomStartRotation)
        SetTurn(Object(), TurnOf(Object()) + float(SharedRandom().Range(0, 360)));
    else if (!InheritStartRotation && IsDetached())
        SetTurn(Object(), 0);

    _rotation = rotationSpeed;
    if (rotationSpeedRange != 0) _rotation += SharedRandom().Range(-rotationSpeedRange, rotationSpeedRange);
    const bool isCounter = RotationDirection == RotationDir::random ? SharedRandom().Range(0, 2) == 0
                                                                    : RotationDirection == RotationDir::counter;
    if (!isCounter) _rotation = -_rotation;
}

void ShotBaseRotatable::UpdateLook() {
    ShotBaseScalable::UpdateLook();
    if (_rotation == 0) return;
    if (RotationDirection == RotationDir::directional && !_rotationTimer.Flag && _rotationTimer.RunOnce(2))
        _rotation = Direction.x * -std::abs(_rotation);
    Object().SetLocalRotation(Object().LocalRotation() *
                              engine::Rotation::AboutZ(_rotation * Clock::Ticks60() * scale));
}

void ShotBaseColorizable::InitialSet() {
    ShotBaseRotatable::InitialSet();
    _shiftAccumulator = _dissipateAccumulator = 0;
    _dissipateTimer.Reset();
    _shiftIndex = randomStartColor ? SharedRandom().Range(0, int(ColorShift.size()) - 1) : 0;
    _shiftDir = 1;
    if (!rend) return;
    if (ColorShift.size() >= 2) rend->Tint = ColorShift.front();
    rend->Alpha = Opacity;
}

void ShotBaseColorizable::UpdateLook() {
    ShotBaseRotatable::UpdateLook();
    if (rend && ColorShift.size() >= 2) ShiftColor();
    if (DissipateDelay >= 1) Dissipate();
}

void ShotBaseColorizable::ShiftColor() {
    if (_shiftIndex == 0) _shiftDir = 1;
    if (_shiftIndex == int(ColorShift.size()) - 1) _shiftDir = -1;
    _shiftAccumulator += Clock::Dt() * 0.125f;
    const float share = _shiftAccumulator * float(colorShiftSpeed);
    const engine::Color from = ColorShift[size_t(_shiftIndex)], to = ColorShift[size_t(_shiftIndex + _shiftDir)];
    rend->Tint = steppedShift ? from : engine::Mix(from, to, std::clamp(share, 0.f, 1.f));
    if (share < 1) return;
    _shiftAccumulator = 0;
    _shiftIndex += _shiftDir;
}

void ShotBaseColorizable::Dissipate() {
    if (!_dissipateTimer.RunOnce(float(DissipateDelay))) return;
    _dissipateAccumulator += Clock::Dt() * 0.125f;
    const float alpha = engine::Lerp(Opacity, 0.f, _dissipateAccumulator * float(DissipateSpeed));
    if (rend) rend->Alpha = alpha;
    if (alpha <= 0.01f) RePoolOrDestroy();
}

}   // namespace game::battle
