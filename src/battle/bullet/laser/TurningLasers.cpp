/*
 * Three kinds of laser that stay in place and change over time. InitialSet starts each firing
 * afresh, which matters because a shot may come back from the pool with its old values. Move then
 * advances the laser: one sweeps to an end angle and removes itself, one grows and then turns, and
 * one waits before it appears. The growing laser keeps its three sprites and its box in line
 * through a single length.
 */
#include "battle/bullet/laser/TurningLasers.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/skill/BaseSkill.h"
#include "engine/math/Numbers.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"

namespace game::battle {

using engine::Clock;
using engine::SpriteRenderer;

void ShotHoldBigLaser::InitialSet() {
    ShotBase::InitialSet();
    // Player's default sweep runs from 45 to 135 degrees, the opponent's from 225 to 315. A shot
    // without a skill isn't turned.
    const float turn = Skill() && Skill()->Owner->Camp == ECamp::Opponent ? 180 : 0;
    _angle = LaserStartAngle + turn;
    _endAngle = LaserEndAngle + turn;
    // Contacts are tested before the first frame step, and must not find it pointing along its emitter.
    SetTurn(Object(), _angle);
}

void ShotHoldBigLaser::Move() {
    // The sweep takes a fixed angle per call and not per second, so a stopped clock has to be
    // tested here, or the laser would turn on during a pause.
    if (!Skill() || !Skill()->Battle().InBattle() || Clock::Dt() == 0) return;
    _angle = engine::MoveToward(_angle, _endAngle, DurationAnglePerFrame);
    SetTurn(Object(), _angle);
    // With the defaults the end is reached after 90 steps of one degree.
    if (_angle == _endAngle) RePoolOrDestroy();
}

void ShotRotateLaser::InitialSet() {
    ShotBaseColorizable::InitialSet();
    ShotSpeed = 0;
    _fullLength = TargetLength + (Skill() ? Skill()->GetRangeAdd() : 0);
    // The time to grow plus the time to turn: with the defaults and no added range, 5 / 0.1 + 4 =
    // 54 seconds.
    FlyTime = _fullLength / IncreaseSpeed + RotateTime;
    _lifeTime = 0;
    // A reused shot already knows its sprites and only shrinks back to length 0.
    if (_midRenderer || FindParts()) SetLength(0);
    // Between two turns a lamp goes on sweeping, but with nobody to shine at it stays dark.
    if (auto* group = Object().Get<engine::SortingGroup>();
        group && Skill() && Skill()->Battle().Entities().GetMonsterNum() == 0)
        group->Alpha = 0;
}

void ShotRotateLaser::Move() {
    if (!_midRenderer) return;
    // The middle sprite's width is itself the record of growth. The last step may pass the full
    // length a little, and turning begins with the next call.
    if (const float length = _midRenderer->Size().x; length < _fullLength)
        SetLength(length + IncreaseSpeed * Clock::Dt());
    else
        SetTurn(Object(), TurnOf(Object()) + RotateSpeed * Clock::Dt());
}

void ShotRotateLaser::OnOutBounds() {
    // Counts only the time of frames in which this hook is called.
    _lifeTime += Clock::Dt();
    if (_lifeTime >= FlyTime) RePoolOrDestroy();
}

// Runs once, so that the front doesn't move further out each time the shot is reused.
bool ShotRotateLaser::FindParts() {
    const auto spriteOf = [this](std::string_view name) {
        const engine::Node* part = Object().Child(name);
        return part ? part->Get<SpriteRenderer>() : nullptr;
    };
    SpriteRenderer *front = spriteOf("Laser_Front"), *mid = spriteOf("Laser_Mid"), *end = spriteOf("Laser_Back");
    // Nothing is stored or moved until all three are found. After a failure the middle sprite
    // stays unset, which makes Move do nothing.
    if (!front || !mid || !end) {
        Utilities::Warn("A rotating laser lacks one of its three sprites.", {&Object()});
        return false;
    }
    _midRenderer = mid;
    _endRenderer = end;
    _frontSizeX = front->Size().x;
    front->Object().SetLocalPosition({front->Object().LocalPosition().x + OffsetX, 0, 0});
    return true;
}

void ShotRotateLaser::SetLength(float length) {
    const float endWidth = _endRenderer->Size().x;
    // Sprites are placed by their centres. With front and end 1 wide and length 5, the middle is
    // centred at 0.5 + 2.5 + 0.1 = 3.1 and the end at 3.1 + 3 = 6.1, so the box reaches from 0 to
    // 6.6.
    const float midX = _frontSizeX / 2 + length / 2 + OffsetX, endX = midX + (length + endWidth) / 2;
    _midRenderer->SetSize({length, _midRenderer->Size().y});
    _midRenderer->Object().SetLocalPosition({midX, 0, 0});
    _endRenderer->Object().SetLocalPosition({endX, 0, 0});
    if (auto* box = Object().Get<engine::BoxCollider>()) {
        box->Size.x = endX + endWidth / 2;
        box->Offset.x = box->Size.x / 2;
    }
}

void ShotLaserSelf::InitialSet() {
    ShotBaseColorizable::InitialSet();
    ShotSpeed = 0;
    _timer = 0;
    SetVisible(false);
}

void ShotLaserSelf::Move() {
    _timer += Clock::Dt();
    // The flag lets the colliders and sprites be switched on once per firing, not in each frame.
    if (!_isShowed && _timer >= DelayTime) SetVisible(true);
}

void ShotLaserSelf::SetVisible(bool isVisible) {
    _isShowed = isVisible;
    if (auto* box = Object().Get<engine::BoxCollider>()) box->SetEnabled(isVisible);
    for (SpriteRenderer* sprite : Object().AllBelow<SpriteRenderer>()) sprite->SetEnabled(isVisible);
}

}   // namespace game::battle
