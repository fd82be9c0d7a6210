/*
 * Drives lasers that are held on a living target until their time is up, in two styles built on
 * HeldBeam. InitialSet makes or resets the beams, Move finds the target, hands over both ends and
 * lets the beams grow, and OnMoved ends the laser after LaserTotalTime. One style stretches
 * sprites and casts a box along them. When its main beam touches the target, it calls back to the
 * laser, which shows further beams from there to the skill's other targets. The other style scales
 * a single body and hits by the clock, without a cast.
 */
#include "battle/bullet/laser/HeldLasers.h"

#include "battle/bullet/NewBulletGroup.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Clock;
using engine::Node;
using engine::Vector2;

namespace {

// A remainder below 1 counts as dead, so 0.4 HP doesn't hold a laser.
bool IsAlive(const CombatEntity* entity) { return entity && entity->GetAttValue(AttrType::HP) >= 1; }

bool HasOwner(const ShotBase& laser) { return laser.Skill() && laser.Skill()->IsOwnerPresent(); }

// Returns null if the template is missing or lacks the component.
template <class Beam>
Beam* MakeBeam(const engine::TemplatePtr& original, Node& laser) {
    if (original && original->Root().Get<Beam>()) return engine::Scene::Copy(*original, &laser).template Get<Beam>();
    Utilities::Warn("A held laser has no beam template.", {&laser});
    return nullptr;
}

void ShowFrame(const engine::Ref<engine::SpriteRenderer>& part, const std::vector<engine::SpritePtr>& frames,
               size_t frame) {
    // The parts share one counter but may have lists of different lengths, so each wraps by
    // itself. Frame 7 of 3 sprites shows number 1.
    if (part && !frames.empty()) part->Sprite = frames[frame % frames.size()];
}

}   // namespace

void HeldBeam::SetData(CombatEntity* target, Node* source) {
    _target = target;
    _source = source;
}

void HeldBeam::Restart() {
    _nextMovePoint = {};
    _hurtClock = {};
}

// Grow uses both ends unchecked, so it may only run after this has returned true.
bool HeldBeam::HasBothEnds() const {
    return IsAlive(_target.Get()) && _target->EntityObj && !IsOffBoard(*_target->EntityObj) && _source &&
           !IsOffBoard(*_source);
}

float HeldBeam::Grow(float speed) {
    Object().SetPosition(_source->Position());
    const Vector2 from = Object().Position().Plane(), to = _target->Position().Plane();
    _trajectory = engine::DirectionOf(engine::AngleTo(from, to));
    _nextMovePoint += _trajectory * (speed * Clock::Dt());
    // The smaller value keeps the beam from reaching past its target: a grown distance of 7 to a
    // target 5 away gives 5.
    return std::min(Distance(from, _nextMovePoint), Distance(from, to));
}

void ShotHoldLaserData::InitialSet(int index) {
    Restart();
    _index = index;
    _collidered = false;
    // Only the main beam starts visible. The others wait until it touches the target.
    Object().SetShown(index == 0);
    // It may be drawn before its first step.
    if (Main) Main->SetSize({0, Main->Size().y});
    if (Tip) Tip->Object().SetLocalPosition(tipOffset);
}

void ShotHoldLaserData::Animate(const ShotHoldLaser& laser) {
    ++_frame;
    ShowFrame(Origin, laser.OriginImg, _frame);
    ShowFrame(Main, laser.MainImg, _frame);
    ShowFrame(Tip, laser.TipImg, _frame);
}

void ShotHoldLaserData::Movement(ShotHoldLaser& laser) {
    // SetTargets can show a further beam again, but the main one stays hidden until the next
    // InitialSet.
    if (!Main || !HasBothEnds()) return Object().SetShown(false);
    const float length = Grow(laser.scaledSpeed);
    const float angle = engine::AngleOf(_trajectory);
    // A mirrored object's x axis points backwards, so half a turn is added. At 30 degrees it is
    // set to 210 and still points along 30.
    SetTurn(Object(), Object().WorldScale().x < 0 ? angle + 180 : angle);
    Main->SetSize({length, Main->Size().y});
    if (Tip) Tip->Object().SetLocalPosition(engine::Vector3{length, 0, 0} + tipOffset);

    // The first image sets the thickness, so the box doesn't change with the animation. A height
    // of 0.4 and a CollisionThickness of 0.5 give a side of 0.2.
    const float side = (laser.MainImg.empty() ? Main->Size() : laser.MainImg[0]->Size()).y * laser.CollisionThickness;
    engine::Physics::BoxCastAll(Main->Object().Position().Plane(), {side, side}, angle, _trajectory, length,
                                engine::Physics::LayerMask(laser.Object().Layer()), _hits);
    if (_hits.empty()) {
        _hurtClock.LoseContact();
        // The exchange reports a lost contact once, and only the main beam reports it, since the
        // others depend on it.
        if (std::exchange(_collidered, false) && _index == 0) laser.UnCollidered();
    } else if (_hurtClock.Tick(laser.HurtDuration)) {
        Hurt(laser, _hits);
    }
}

void ShotHoldLaserData::Hurt(ShotHoldLaser& laser, const std::vector<engine::CastHit>& hits) {
    for (const engine::CastHit& hit : hits) {
        // An earlier hit in this loop may have ended the laser, and the remaining ones must then
        // not count.
        if (laser.HasEnded()) return;
        CombatEntity* entity = hit.Other ? MonoComponent::EntityOf(hit.Other->Object()) : nullptr;
        if (!entity) continue;
        if (entity == _target.Get()) {
            SkillConditionLogic::Ins().OnLaserHitMainTarget(laser.Skill()->Owner, entity);
            if (!std::exchange(_collidered, true) && _index == 0) laser.Collidered();
        }
        // Tested again because the calls above run game logic that may remove the collider.
        if (hit.Other) laser.OnTriggerEnter(*hit.Other);
    }
}

void ShotHoldLaser::InitialSet() {
    ShotBase::InitialSet();
    // An OtherAtkCount of 2 gives three beams, and a negative one still gives the main beam. Beams
    // from an earlier flight are kept and only reset.
    _datas.resize(size_t(std::max(OtherAtkCount, 0)) + 1);
    for (size_t index = 0; index < _datas.size(); ++index) {
        if (!_datas[index]) _datas[index] = MakeBeam<ShotHoldLaserData>(Laser, Object());
        if (_datas[index]) _datas[index]->InitialSet(int(index));
    }
    _currTime = _tempTime = 0;
    _isTouching = false;
}

void ShotHoldLaser::UpdateLook() {
    _tempTime += Clock::Dt();
    if (_tempTime < frameTime) return;
    // Time beyond frameTime is dropped, so a long frame advances the images by one step, not
    // several.
    _tempTime = 0;
    for (const auto& beam : _datas)
        if (beam && beam->IsActive()) beam->Animate(*this);
}

void ShotHoldLaser::Move() {
    if (_datas.empty() || !_datas[0] || !FindTarget()) return RePoolOrDestroy();
    _datas[0]->SetData(Skill()->FirstSkillTarget(), &Object());
    // Repeated in every frame of contact, because the skill's target list may change meanwhile.
    if (_isTouching) SetTargets();
    // Each beam's movement can end the laser, so this is asked again before the next one.
    for (const auto& beam : _datas)
        if (!HasEnded() && beam && beam->IsActive()) beam->Movement(*this);
}

void ShotHoldLaser::OnMoved() {
    _currTime += Clock::Dt();
    if (_currTime >= LaserTotalTime) RePoolOrDestroy();
}

void ShotHoldLaser::Collidered() {
    _isTouching = true;
    // This runs inside the main beam's movement, so the beams shown here still move in the same
    // frame.
    SetTargets();
}

void ShotHoldLaser::UnCollidered() {
    _isTouching = false;
    for (size_t index = 1; index < _datas.size(); ++index)
        if (_datas[index]) _datas[index]->Object().SetShown(false);
}

bool ShotHoldLaser::FindTarget() {
    if (!HasOwner(*this)) return false;
    // The skill searches anew only when its first target is dead or gone. If that finds nobody
    // alive, Move ends the laser.
    if (!IsAlive(Skill()->FirstSkillTarget())) Skill()->UpdateTarget();
    return IsAlive(Skill()->FirstSkillTarget());
}

void ShotHoldLaser::SetTargets() {
    const TargetList& targets = Skill()->SkillTargets;
    // With three beams and two targets only beam 1 is set, from target 0 to target 1. A null
    // target is passed on, and the beam then hides itself in its movement.
    for (size_t index = 1; index < std::min(_datas.size(), targets.size()); ++index) {
        if (!_datas[index] || !targets[0]) continue;
        _datas[index]->Object().SetShown(true);
        _datas[index]->SetData(targets[index].Get(), targets[0]->EntityObj.Get());
    }
}

void ShotHoldLaserEffectData::Movement(ShotHoldLaserEffect& laser) {
    if (!HasBothEnds()) {
        Object().SetShown(false);
        return laser.StopAttackAnim();
    }
    const float length = Grow(laser.scaledSpeed);
    if (LaserBody) {
        SetTurn(*LaserBody, engine::AngleOf(_trajectory) - 180);
        // Only x carries the length, while y and z come from the scale saved at creation. Here
        // tipOffset is added to the scale, so length 4 with an x offset of 0.5 gives 4.5.
        LaserBody->SetLocalScale(engine::Vector3{length, _laserBodyScale.y, _laserBodyScale.z} + tipOffset);
    }
    if (!_hurtClock.Tick(laser.HurtDuration)) return;
    SkillConditionLogic::Ins().OnLaserHitMainTarget(laser.Skill()->Owner, _target.Get());
    // The call above may have cost the target its object, so both are tested again.
    if (_target && _target->EntityObj) laser.OnHit(*_target->EntityObj, _target->Position().Plane(), 0);
}

void ShotHoldLaserEffectData::OnCreated() {
    if (LaserBody) _laserBodyScale = LaserBody->LocalScale();
}

void ShotHoldLaserEffect::InitialSet() {
    ShotBase::InitialSet();
    // Forgetting the last flight's target makes SkillTarget take the skill's current one.
    _skillTarget = nullptr;
    if (!_laser) _laser = MakeBeam<ShotHoldLaserEffectData>(Laser, Object());
    if (_laser) {
        _laser->InitialSet();
        _laser->Object().SetShown(true);
        _laser->SetData(SkillTarget(), &Object());
    }
    _currTime = 0;
    if (const NewBulletGroup* group = BulletGroup()) {
        // Keeps the laser's place relative to its group. With the group at x 5 and the laser at 3
        // the offset is 2, so a group at 6 puts it at 4. OnMoved compares with this starting x, so
        // a purely vertical move of the group isn't followed.
        _groupOffset = group->Object().Position() - Object().Position();
        _groupX = group->Object().Position().x;
    }
}

void ShotHoldLaserEffect::Move() {
    if (!_laser || !HasOwner(*this)) return RePoolOrDestroy();
    if (!SkillTarget()) Skill()->UpdateTarget();
    CombatEntity* target = SkillTarget();
    if (!target) {
        StopAttackAnim();
        return RePoolOrDestroy();
    }
    // With Collider set, the target's own object is also the source, so the beam sits on him
    // instead of reaching out from the laser.
    _laser->SetData(target, Collider ? target->EntityObj.Get() : &Object());
    // Movement hides the beam when an end is lost, and this brings it back for the next target.
    if (Collider) _laser->Object().SetShown(true);
    if (_laser->IsActive()) _laser->Movement(*this);
}

void ShotHoldLaserEffect::OnMoved() {
    const engine::Vector3 groupPosition = BulletGroup()->Object().Position();
    if (groupPosition.x != _groupX) Object().SetPosition(groupPosition - _groupOffset);
    _currTime += Clock::Dt();
    if (_currTime >= LaserTotalTime) RePoolOrDestroy();
}

CombatEntity* ShotHoldLaserEffect::SkillTarget() {
    // A living target is kept even if the skill has since put another one first.
    if (!IsAlive(_skillTarget.Get())) _skillTarget = Skill() ? Skill()->FirstSkillTarget() : nullptr;
    return IsAlive(_skillTarget.Get()) ? _skillTarget.Get() : nullptr;
}

void ShotHoldLaserEffect::StopAttackAnim() const {
    // The owner is only touched while he is present, and only heroes have an animation to stop
    // here.
    if (const HeroEntity* hero = HasOwner(*this) ? AsHero(Skill()->Owner) : nullptr) hero->AnimatorComponent->SetStop();
}

}   // namespace game::battle
