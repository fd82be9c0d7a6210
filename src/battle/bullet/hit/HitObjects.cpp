/*
 * Turns the contacts of weapons, particle clouds and map objects into skill hits, buffs or pushes.
 * The weapon and the cloud ask SkillContact whether they touch an opponent, and then let their
 * skill hit him in its owner's name. The repel triggers run on a timer instead: showing the object
 * arms them, and once DelayTime has passed, the Resize of the box or circle variant opens the
 * collider.
 */
#include "battle/bullet/hit/HitObjects.h"

#include "battle/bullet/hit/SkillContact.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/core/Clock.h"
#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "engine/render/SpriteRenderer.h"
#include "framework/table/Rows.h"
#include "tables/AttributeCfg.h"

namespace game::battle {

void MeleeWeapon::OnTriggerEnter(engine::Collider& other) {
    if (!IsTriggered) return;
    // A result other than null implies a skill that may still hit, so skill and owner need no
    // further check.
    if (CombatEntity* target = SkillContact::OpposingEntity(WeaponSkill.Get(), other))
        WeaponSkill->OnCollisionEnter(*WeaponSkill->Owner, *target);
}

void MeleeWeapon::OnTriggerExit(engine::Collider& other) { SkillContact::ReportExit(WeaponSkill.Get(), other); }

void WuRanBullet::Init(BaseSkill& skill) { _bulletSkill = skill; }

void WuRanBullet::OnLate() {
    const auto* particles = Object().Get<engine::Particles>();
    // The touch list is read in every frame, so a frame in which no time passes must not hit.
    if (!particles || engine::Clock::Dt() == 0) return;
    if (!SkillContact::CanHit(_bulletSkill.Get()) || !_bulletSkill->Owner->IsMonster()) return;
    for (const engine::Collider* touched : particles->Touched()) {
        if (CombatEntity* target = SkillContact::OpposingEntity(_bulletSkill.Get(), *touched))
            return _bulletSkill->OnCollisionEnter(*_bulletSkill->Owner, *target);
    }
}

void BattleElementTrigger::OnTriggerEnter(engine::Collider& other) {
    CombatEntity* entity = MonoComponent::EntityOf(other.Object());
    // AttrType only decides whether there is a buff. The buff itself is the same for every
    // attribute.
    if (entity && entity->IsMonster() && FindRow<AttributeCfg>(AttrType)) entity->AddBuff(BuffId, entity, entity);
}

void RepelTrigger::OnEnabled() {
    if (!EnableTrigger) return;
    if (_hasStarted) Resize(false);
    _isCanRun = true;
    _runTime = 0;
}

void RepelTrigger::OnDisabled() {
    if (_hasStarted) Resize(false);
    _runTime = 0;
}

void RepelTrigger::OnFrame() {
    if (!_isCanRun || !EnableTrigger) return;
    _runTime += engine::Clock::Dt();
    if (_runTime < DelayTime) return;
    Resize(true);
    // Disarming here makes it open once per showing. The size then stays full until the object is
    // hidden or shown anew.
    _isCanRun = false;
}

void BoxRepelTrigger::Resize(bool isFull) {
    if (auto* box = Object().Get<engine::BoxCollider>())
        box->Size = isFull ? engine::Vector2{SizeX, SizeY} : engine::Vector2();
}

void CircleRepelTrigger::Resize(bool isFull) {
    if (auto* circle = Object().Get<engine::CircleCollider>()) circle->Radius = isFull ? Range : 0;
}

void CheckBattleActionOnBullet::OnFirst() {
    if (auto* sprite = Object().Get<engine::SpriteRenderer>(); sprite && UnShowInPVPModel) sprite->SetEnabled(false);
}

}   // namespace game::battle
