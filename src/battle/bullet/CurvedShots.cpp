/*
 * Flies shots that steer or arc by setting their position and rotation directly. SetTarget records
 * the goal, and Move advances toward it frame by frame. The lobbed shot needs InitialSet before
 * SetTarget, since InitialSet clears the flight time that SetTarget computes. ShotBezier and
 * ShotParabola end themselves on arrival, while ShotHoming takes its target from HomingTarget and
 * flies straight on when there is none.
 */
#include "battle/bullet/CurvedShots.h"

#include "battle/bullet/PooledWarnings.h"
#include "battle/core/PathConfig.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/BaseSkill.h"
#include "engine/render/Renderer.h"

namespace game::battle {

using engine::Clock;
using engine::Node;
using engine::Vector2;

namespace {

constexpr float arrivalDistance = 0.05f;

// A hidden or parked object counts as gone, so shots don't chase it into the pool.
bool IsOnBoard(const Node* node) { return node && node->ShownInTree() && !IsOffBoard(*node); }

}   // namespace

void ShotBezier::InitialSet() {
    ShotBaseColorizable::InitialSet();
    _isIgnoreObstacle = true;
}

void ShotBezier::SetTarget(CombatEntity*, Node* target) {
    _targetTs = TargetType == EBezierTarget::Target ? target : nullptr;
    // Without a target the goal is the shot's own place, so Move finds it arrived and ends it.
    _targetPos = target ? target->Position().Plane() : PlanePosition();
}

void ShotBezier::Move() {
    if (Clock::Dt() == 0) return;
    // Once lost, the target stays lost, even if its node returns to the board. The shot goes on to
    // the place last seen.
    if (IsOnBoard(_targetTs.Get()))
        _targetPos = _targetTs->Position().Plane();
    else
        _targetTs = nullptr;

    const Vector2 way = _targetPos - PlanePosition();
    const float distance = way.Length();
    if (distance < arrivalDistance) return RePoolOrDestroy();
    // The shot flies along its up axis, which points to 90 degrees at turn 0.
    const auto aimed = engine::Rotation::AboutZ(engine::AngleOf(way) - 90);
    // At distance 5 the share is 0.1 a tick, and a frame of two ticks gets 1 - 0.9 × 0.9 = 0.19,
    // as two single ticks would. From 0.5 inwards the shot turns fully.
    const float shareOfTick = std::min(0.5f / distance, 1.f);
    const float share = 1 - std::pow(1 - shareOfTick, Clock::Ticks60());
    Object().SetWorldRotation(Blend(Object().WorldRotation(), aimed, share));
    // A fast shot would otherwise jump back and forth over its goal.
    MoveBy(Object().Up().Plane() * std::min(scaledSpeed * Clock::Dt(), distance));
}

void ShotParabola::InitialSet() {
    ShotBaseColorizable::InitialSet();
    _isIgnoreObstacle = true;
    // A zero flight time makes Move end a shot that got no target, instead of repeating its former
    // arc.
    _timers = _totleTime = 0;
}

void ShotParabola::SetTarget(CombatEntity* entity, Node* target) {
    if (!target || ShotSpeed <= 0) return;
    const Vector2 start = PlanePosition();
    _targetPos = target->Position().Plane();
    _direction = (_targetPos - start).Normalized();
    _totleTime = Distance(start, _targetPos) / ShotSpeed;
    // Measured from the middle of the straight line: from y 0 to y 2 with YOffset 1 this is 3 - 1
    // = 2, so the top lies at 3.
    _offsetY = std::max(_targetPos.y, start.y) + YOffset - (_targetPos.y + start.y) / 2;

    static const std::string markerPath = PathConfig::BattleEffectPath("Effect_New/warning_ellipse_target_new");
    BaseWarning* marker = WarningPool::Instance().Get({.WarningType = EarlyWarningType::Ellipse,
                                                       .Target = entity,
                                                       .Path = markerPath,
                                                       .DurationTime = _totleTime,
                                                       .Args = {EWarningPos::Target, WarningScale}});
    // The player's own half matters most, so the opponent's markers are fainter.
    if (auto* group = marker ? marker->Object().Get<engine::SortingGroup>() : nullptr)
        group->Alpha = Skill() && Skill()->Owner->Camp == ECamp::Opponent ? 0.3f : 0.7f;
}

void ShotParabola::Move() {
    if (_totleTime <= 0) return RePoolOrDestroy();

    // The height follows from the time, so that the shot lands on its marker at any frame rate.
    const auto heightAt = [&](float time) { return _offsetY * TriangleWave(2 * time / _totleTime); };
    // Capping the time shortens the last step to what is left of the way.
    const float before = std::exchange(_timers, std::min(_timers + Clock::Dt(), _totleTime));
    MoveBy(_direction * (ShotSpeed * (_timers - before)) + Vector2{0, heightAt(_timers) - heightAt(before)});
    if (_timers >= _totleTime || Distance(PlanePosition(), _targetPos) < arrivalDistance) RePoolOrDestroy();
}

const Node* HomingTarget::Follow(const Node& shot) {
    // After a loss only the tag is searched, by default every 60 / 3 = 20 ticks; targetDirect
    // counts again only in Find. A target outside EngageRadius is kept but not returned.
    if (!IsOnBoard(_objectToFollow.Get())) {
        _objectToFollow = nullptr;
        _calc.recalcClosestObject(shot, _objectToFollow, HomingCalc::IntervalOf(RecalculationFPS), targetFromTag);
    }
    return HomingCalc::isWithinRadius(shot, _objectToFollow.Get(), EngageRadius) ? _objectToFollow.Get() : nullptr;
}

void HomingTarget::Find(const Node& shot) {
    _calc = {};
    _objectToFollow = targetDirect;
    // On the fresh timer an interval of 0 searches at once.
    if (!_objectToFollow) _calc.recalcClosestObject(shot, _objectToFollow, 0, targetFromTag);
}

void ShotHoming::InitialSet() {
    _homingEngage.Reset();
    _lastKnownPos.reset();
    ShotBaseColorizable::InitialSet();
}

void ShotHoming::SetTarget(CombatEntity* entity, Node* target) {
    _volleyTarget = FollowsVolleyTarget ? entity : nullptr;
    if (FollowsVolleyTarget) targetDirect = target;
    Find(Object());
}

void ShotHoming::Move() {
    // Comes before Follow, so that a dead target isn't chased. The nulls clear targetDirect and
    // leave the search to the tag.
    if (_volleyTarget && _volleyTarget->IsDead()) SetTarget(nullptr, nullptr);
    const Vector2 before = PlanePosition();
    const float step = scaledSpeed * Clock::Dt();
    const Node* target = _homingEngage.RunOnce(float(homingEngageTime)) ? Follow(Object()) : nullptr;
    if (target) {
        _lastKnownPos = target->Position().Plane();
        MoveTo(MoveToward(before, *_lastKnownPos, step));
    } else {
        // Turns the course once toward the place where the target was last followed. The exchange
        // empties it, so the shot then flies straight on.
        if (_lastKnownPos) Trajectory = engine::DirectionOf(engine::AngleTo(before, *std::exchange(_lastKnownPos, {})));
        MoveBy(Trajectory * step);
    }

    if (RotationType != HomingRotation::Tracking) return;
    const Vector2 heading = target ? PlanePosition() - before : Trajectory;
    Object().SetWorldRotation(CalcObject::VectorToRotationSlerp(Object().WorldRotation(), heading, TrackRotationSpeed));
}

}   // namespace game::battle
