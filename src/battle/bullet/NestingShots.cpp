/*
 * Lets a straight shot switch on a pattern that is nested below it. Subclasses choose the moment:
 * when the shot has become slow, when it collides, or at launch. RePool undoes a burst, so that a
 * reused shot is visible again and silent.
 */
#include "battle/bullet/NestingShots.h"

#include "battle/bullet/Explosion.h"
#include "battle/bullet/SpreadPattern.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"

namespace game::battle {

void NestingShot::SetPatternFiring(bool isFiring) {
    const engine::Node* origin = Object().ChildCount() > 0 ? Object().ChildAt(0) : nullptr;
    BasePattern* pattern = origin && origin->ChildCount() > 0 ? origin->ChildAt(0)->Get<BasePattern>() : nullptr;
    if (pattern) pattern->TriggerAutoFire = isFiring;
}

void NestingShot::Burst() {
    SetPatternFiring(true);
    if (rend) rend->SetEnabled(false);
}

void NestingShot::RePool() {
    SetPatternFiring(false);
    if (rend) rend->SetEnabled(true);
}

void ShotExploding::OnMoved() {
    if (!OnEventTimer(ExplodeTimer * 5)) return;
    // The loss is proportional to the speed: at speed 10, rate 2 and scale 1 it is 10 a second.
    // Such a decay never reaches 0, so the shot is ended below 2.
    ShotSpeed -= engine::Clock::Dt() * float(SlowdownRate) * ShotSpeed * 0.5f * scale;
    if (ShotSpeed < 2) return RePoolOrDestroy();
    if (ShotSpeed < 5) Burst();
}

void ShotParticleExplodeOnHit::InitialSet() {
    NestingShot::InitialSet();
    _framesLeft.reset();
}

void ShotParticleExplodeOnHit::OnMoved() {
    if (_framesLeft && --*_framesLeft <= 0) RePoolOrDestroy();
}

void ShotParticleExplodeOnHit::OnCollisionEnter(const engine::Collision& collision) {
    const int layer = collision.Other.Object().Layer();
    if (!IgnoreCollisionFilter && !CollisionFilter::collisionAccepted(layer, CollisionList)) return;
    // A countdown that is running ignores further collisions, so they can't prolong it. With
    // frameBuffer 3 the third move after the collision ends the shot.
    if (_framesLeft || CalcObject::IsOutBounds(collision.Point)) return;
    Burst();
    _framesLeft = frameBuffer;
}

void ShotEmitPattern::InitialSet() {
    NestingShot::InitialSet();
    _hasStepped = false;
    SetPatternFiring(true);
}

void ShotEmitPattern::OnPhysics() {
    NestingShot::OnPhysics();
    _hasStepped = true;
}

void ShotEmitPattern::OnMoved() {
    // The pattern fires in physics steps, so it has to see one.
    if (shootOnce && _hasStepped) SetPatternFiring(false);
}

}   // namespace game::battle
