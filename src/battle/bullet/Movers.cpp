/*
 * Turns an object toward a target, or moves it along a sine figure or a list of legs. Both path
 * movers first check their lifetime, then wait out a delay, and then compute the position from an
 * accumulated time instead of adding steps. DoDestroy is the common way out, for a lifetime that
 * is up as well as for a list of legs that is finished.
 */
#include "battle/bullet/Movers.h"

#include "battle/bullet/GlobalShotManager.h"
#include "battle/entity/CombatEntity.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Clock;
using engine::Vector2;

namespace {

// Climbs until the next parent would be the shot root or null. Stopping below the shot root keeps
// the Parent actions from hiding or destroying the node that other shots hang from.
engine::Node& TopOf(engine::Node& object) {
    engine::Node* parent = object.Parent();
    return !parent || parent == &GlobalShotManager::Instance().ShotRoot() ? object : TopOf(*parent);
}

}   // namespace

void TurretFollower::SetTarget(CombatEntity* entity, engine::Node* target) {
    _combatEntity = entity;
    // Remembers that an entity was given, so that a reference which has emptied since can be told
    // from a target without an entity.
    _hasEntity = entity != nullptr;
    TargetDirect = target;
    Lock();
    _calc.recalcClosestObject(Object(), _targetLock, 0, TargetFromTag);
}

void TurretFollower::OnFrame() {
    if (!_targetLock || (_hasEntity && (!_combatEntity || _combatEntity->IsDead()))) return;
    _calc.recalcClosestObject(Object(), _targetLock, HomingCalc::IntervalOf(RecalculationFPS), TargetFromTag);
    if (!_targetLock) return;
    Vector2 way = (_targetLock->Position() - Object().Position()).Plane();
    // A negative x scale mirrors the object, so the direction is reversed to bring its mirrored
    // front toward the target.
    if (Object().WorldScale().x < 0) way = -way;
    Object().SetWorldRotation(CalcObject::VectorToRotationSlerp(Object().WorldRotation(), way, TargetingSpeed));
}

void TurretFollower::Lock() {
    _calc = {};
    _targetLock = TargetDirect;
    if (!_targetLock) _calc.recalcClosestObject(Object(), _targetLock, 0, TargetFromTag);
}

bool PathMover::DestroyCheck() { return autoDestroy != 0 && _destroyTime.RunOnce(float(std::abs(autoDestroy))); }

void PathMover::DoDestroy() {
    switch (DestroyAction) {
        case DestroyType::DisableScript:
            return SetEnabled(false);
        case DestroyType::DisableObject:
            return Object().SetShown(false);
        case DestroyType::DisableParent:
            return TopOf(Object()).SetShown(false);
        case DestroyType::DestroyObject:
            return engine::Scene::Destroy(&Object());
        case DestroyType::DestroyParent:
            return engine::Scene::Destroy(&TopOf(Object()));
    }
}

// Subtracts the figure's first point, so that the figure runs through the object's place. With the
// default values that point is about (1, 0), and the figure's center lies 1 to the left of the
// object.
void SinePath::OnFirst() { _startPos = Object().LocalPosition().Plane() - NextPoint(); }

void SinePath::OnFrame() {
    if (DestroyCheck()) return DoDestroy();
    // NextPoint advances the time, so it must not be called while the delay runs. Otherwise the
    // figure would jump ahead at its start.
    if (_delay.RunOnce(float(std::abs(initialDelay))))
        Object().SetLocalPosition((NextPoint() + _startPos + Nudge).WithZ());
}

Vector2 SinePath::NextPoint() {
    _accumulator += Clock::Dt();
    if (LinkAxes != 0) {
        // With LinkAxes -2 the factor is -0.5: XSpeed 4 and XAmp 2 give YSpeed -2 and YAmp -1 in
        // the Normal link. Speed over amplitude stays 2 on both axes, so they turn at the same
        // rate.
        const float factor = LinkAxes > 0 ? float(LinkAxes) : 1 / float(LinkAxes);
        YSpeed = (linkType == LinkType::Normal ? XSpeed : XAmp) * factor;
        YAmp = (linkType == LinkType::Normal ? XAmp : XSpeed) * factor;
    }
    // Dividing by the amplitude makes XSpeed the top speed for any size of figure, before the
    // Multiplier. An amplitude of 0 can't be divided by and leaves the axis still.
    const float x = XAmp == 0 ? 0 : Multiplier * XAmp * std::cos(_accumulator * XSpeed / XAmp);
    const float y = YAmp == 0 ? 0 : Multiplier * YAmp * std::sin(_accumulator * YSpeed / YAmp);
    return {InvertX ? -x : x, InvertY ? -y : y};
}

void CustomPath::OnFrame() {
    if (Paths.empty() || DestroyCheck()) return DoDestroy();
    const PathData& leg = Paths[_index];
    if (!_delay.RunOnce(float(std::abs(leg.initialDelay)))) return;

    _accumulator += Clock::Dt();
    const float length = Distance(_fromPosition, leg.ToPosition);
    // The curve gets the part of the leg that is due: 1 second at speed 2 on a leg of 8 units
    // gives 0.25. A leg without length is complete at once.
    const float share = length > 0 ? leg.Curve.Evaluate(_accumulator * float(std::abs(leg.speed)) / length) : 1;
    const Vector2 point = Lerp(_fromPosition, leg.ToPosition, share);
    if (CoordsSystem == CoordinateType::Local)
        Object().SetLocalPosition(point.WithZ());
    else
        Object().SetPosition(point.WithZ());
    // The comparison is exact, so a curve has to reach 1 for its leg to end.
    if (point == leg.ToPosition) NextLeg();
}

void CustomPath::BeginLeg(size_t index) {
    _index = index;
    _fromPosition = (CoordsSystem == CoordinateType::Local ? Object().LocalPosition() : Object().Position()).Plane();
    _delay.Reset();
    _accumulator = 0;
}

void CustomPath::NextLeg() {
    // A turn at either end only changes the flag. The finished leg is still at its end in the next
    // frame and comes here again, so three legs run as 0, 1, 2, 1, 0, 1.
    if (_isRev) {
        _isRev = _index > 0;
        if (_isRev) BeginLeg(_index - 1);
    } else if (_index + 1 < Paths.size()) {
        BeginLeg(_index + 1);
    } else if (LoopBehaviour == PathLoopType::None || Paths.size() == 1) {
        DoDestroy();
    } else if (LoopBehaviour == PathLoopType::Restart) {
        BeginLeg(0);
    } else {
        _isRev = true;
    }
}

}   // namespace game::battle
