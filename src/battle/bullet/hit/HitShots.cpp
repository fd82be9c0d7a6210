/*
 * Gives three kinds of shots their special hit or end. The gradual shot counts its flight time and
 * turns it into extra damage. The trap flies with its collider off, lands, and from then on waits
 * for a contact that casts its next skill. The absorbing shot ignores bounds until it leaves them,
 * and casts there. Both casting shots give themselves back to the pool afterwards.
 */
#include "battle/bullet/hit/HitShots.h"

#include "battle/bullet/PhysicsShots.h"
#include "battle/bullet/hit/SkillContact.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/LayerUtility.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "battle/skill/TargetFactory.h"
#include "engine/physics/Collider.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"

namespace game::battle {

using engine::Clock;
using engine::Vector3;

void GradualBullet::InitialSet() {
    ShotLinearNonPhysics::InitialSet();
    _timer = 0;
}

void GradualBullet::OnMoved() { _timer += Clock::Dt(); }

void GradualBullet::OnHit(engine::Node& other, engine::Vector2 position, float) {
    // The timer replaces the addition that the caller passed. With DmgChangeSpeed 5000, a hit
    // after 2 seconds adds 2 / 10000 * 5000 = 1, which is 100%.
    ShotLinearNonPhysics::OnHit(other, position, _timer / 10000.f * float(DmgChangeSpeed));
}

void TrapBullet::InitialSet() {
    ShotCollFlux::InitialSet();
    // The largest float keeps the first frames from counting as moving away.
    _lastDistance = std::numeric_limits<float>::max();
    _deltaTime = _halfDistance = 0;
    _isFlying = true;
    _isHurt = false;
    ChooseLandingPoint();
    _startPos = Object().Position();
    // With the collider off, monsters below the arc can't set the trap off. Land turns it on
    // again.
    if (coll) coll->SetEnabled(false);
}

void TrapBullet::Move() {
    if (!_isFlying) return;
    const float length = PlaneDistance(_startPos, _targetPos);
    if (length <= engine::ShortestLength) return Land();

    _deltaTime += Clock::Dt();
    // A throw of length 3 with ThrowTime 1.5 flies at speed 2. With ThrowTime 0 and ParabolicSpeed
    // 6 it takes half a second.
    const float speed = ThrowTime > 0 ? length / ThrowTime : std::abs(ParabolicSpeed);
    MoveTo(ThrowPosition(_startPos.Plane(), _targetPos.Plane(), speed, 0.5f, _deltaTime));

    // It lands in the first frame in which it moves away from the point again. A very short throw never comes nearer.
    const float distance = PlaneDistance(Object().Position(), _targetPos);
    // This holds the largest distance so far, and _lastDistance is recorded only below half of it,
    // so that the climb at the start can't pass for a landing. If the largest is 4, recording
    // starts under 2, and a step from 0.3 to 0.5 lands. Flying 0.5 beyond the full length lands in
    // any case.
    _halfDistance = std::max(_halfDistance, distance);
    if (distance > _lastDistance || _deltaTime * speed > length + 0.5f)
        Land();
    else if (distance < _halfDistance * 0.5f)
        _lastDistance = distance;
}

void TrapBullet::OnTriggerEnter(engine::Collider& other) {
    const SkillCfg* row = FindRow<SkillCfg>(SkillID);
    if (_isHurt && row && BulletHurtType(row->HurtType) == BulletHurtType::OnlyOne) return;
    _isHurt = true;

    const BaseSkill* skill = Skill();
    if (!skill || SkillID == 0 || skill->Owner->Type != EntityType::HERO) return;
    CombatEntity* monster = MonoComponent::EntityOf(other.Object());
    if (!monster || other.Object().Layer() != LayerUtility::MonsterLayer()) return;
    const Vector3 position[] = {Object().Position()};
    skill->OwnerSkills().OnDoNextSkill(SkillID, monster, position);
    RePoolOrDestroy();
}

// Without a living target it keeps the point of its last flight.
void TrapBullet::ChooseLandingPoint() {
    const BaseSkill* skill = Skill();
    const CombatEntity* target = skill ? skill->Target.Get() : nullptr;
    // A living target is needed even if the placement area supplies the point.
    if (!target || target->IsDead() || !target->EntityObj) return;
    const auto points = skill->Battle().GetTargetFactory().GetPositions(TargetPosition, 1, skill->Owner->Camp);
    _targetPos = points.empty() ? target->Position() : points.front();
}

void TrapBullet::Land() {
    _isFlying = false;
    if (coll) coll->SetEnabled(true);
}

void ShootAesorb::Move() {
    MoveBy(Trajectory * (scaledSpeed * Clock::Dt()));
    if (!CalcObject::IsOutBounds(PlanePosition())) return;
    // If the skill can no longer hit, the cast is left out, but the shot still ends.
    if (SkillID != 0 && SkillContact::CanHit(Skill())) {
        const Vector3 position[] = {Object().Position()};
        Skill()->OwnerSkills().OnDoNextSkill(SkillID, nullptr, position);
    }
    RePoolOrDestroy();
}

void ShootAesorb::OnTriggerEnter(engine::Collider& other) { OnHitCheck(other.Object()); }

}   // namespace game::battle
