/*
 * Turns contacts with standing areas into enter and leave calls on the skill that made them. For
 * ShootArea, OnHit reports a target that passes CheckParam, and the enter handlers put it in
 * _entities. A target that walks out is reported by OnTriggerExit, and those still inside by
 * RePoolOrDestroy, so effects tied to the area can be undone. ShotExplode keeps a list too, but to
 * avoid a second hit, and reports no leaving.
 */
#include "battle/bullet/AreaShots.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/XCommonTools.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/anim/Animator.h"
#include "engine/physics/Collider.h"
#include "tables/SkillCfg.h"

namespace game::battle {

using engine::Node;

namespace {

// Enemy and Teammate relate monsters and pirates only, so an entity of another kind fails both.
// Teammate includes the owner himself. A type without a case of its own accepts everyone.
bool Counts(EAttackTargetType type, const CombatEntity& owner, const CombatEntity& target) {
    switch (type) {
        case EAttackTargetType::Enemy:
            return target.Camp != owner.Camp &&
                   ((owner.IsMonster() && target.IsPirate()) || (owner.IsPirate() && target.IsMonster()));
        case EAttackTargetType::Self:
            return &target == &owner;
        case EAttackTargetType::Teammate:
            return target.Camp == owner.Camp &&
                   ((owner.IsMonster() && target.IsMonster()) || (owner.IsPirate() && target.IsPirate()));
    }
    return true;
}

// Returns false if the entity is in the list already.
bool AddOnce(EntityList& list, CombatEntity& entity) {
    if (std::ranges::find(list, EntityRef(entity)) != list.end()) return false;
    list.push_back(entity);
    return true;
}

}   // namespace

void ShootArea::InitialSet() {
    _entities.clear();
    ShotSpeed = 0;
    ShotCollFlux::InitialSet();
    if (FlyTime >= 999) FlyTime = Forever;
    _age = 0;
    // The event is named after the skill's InsID, so the end of another skill's trap doesn't end
    // this shot.
    if (const BaseSkill* skill = Skill())
        _trapFinished = skill->Battle().Context.Messages.Add(
            BattleEventType::TrapFinished, engine::EventName(skill->InsID), [this](const auto&) { RePoolOrDestroy(); });
}

void ShootArea::OnHit(Node& other, engine::Vector2, float) {
    if (CombatEntity* target = CheckParam(other)) Skill()->OnCollisionEnter(*Skill()->Owner, *target, 0, CritType);
}

void ShootArea::RePoolOrDestroy() {
    // The lifetime, the owner's death and the trap event can each lead here, and the leave calls
    // must go out once.
    if (HasEnded()) return;
    // The list is emptied before the loop, so a leave call that changes _entities doesn't disturb
    // it. Entities that no longer exist are skipped.
    for (const EntityRef& entity : std::exchange(_entities, {}))
        if (entity && Skill()) Skill()->OnCollisionLeave(*Skill()->Owner, *entity);
    ShotCollFlux::RePoolOrDestroy();
}

void ShootArea::Move() {
    if (FollowOwner) {
        const BaseSkill* skill = Skill();
        // Returns at once after ending the shot, so it is neither moved nor aged any more.
        if (!skill || !skill->IsOwnerPresent() || skill->Owner->IsDead()) return RePoolOrDestroy();
        Object().SetPosition(skill->Owner->AtkPoint());
    }
    OnOutBounds();
}

void ShootArea::OnDisabled() {
    ShotCollFlux::OnDisabled();
    // The handler holds a pointer to this shot, so it mustn't outlast the shot's active time.
    _trapFinished.End();
}

void ShootArea::OnTriggerEnter(engine::Collider& other) {
    ShotCollFlux::OnTriggerEnter(other);
    Remember(other.Object());
}

void ShootArea::OnTriggerExit(engine::Collider& other) {
    // Outside a battle no leaving is reported here; the entity stays listed until the shot ends.
    CombatEntity* target = Skill() && Skill()->Battle().InBattle() ? CheckParam(other.Object()) : nullptr;
    if (!target) return;
    std::erase(_entities, EntityRef(target));
    Skill()->OnCollisionLeave(*Skill()->Owner, *target);
}

void ShootArea::OnCollisionEnter(const engine::Collision& collision) {
    ShotCollFlux::OnCollisionEnter(collision);
    Remember(collision.Other.Object());
}

// The bound is one of age, not of place.
void ShootArea::OnOutBounds() {
    _age += engine::Clock::Dt();
    if (_age >= FlyTime) RePoolOrDestroy();
}

// The entity is looked up before the skill, so touching plain scenery gives null without the
// warning.
CombatEntity* ShootArea::CheckParam(const Node& other) const {
    CombatEntity* target = MonoComponent::EntityOf(other);
    if (!target) return nullptr;
    const BaseSkill* skill = Skill();
    if (!skill) Utilities::Warn("Skill BulletGroup config = null", {&Object()});
    return skill && Counts(EAttackTargetType(skill->Config().TargetType), *skill->Owner, *target) ? target : nullptr;
}

void ShootArea::Remember(const Node& other) {
    // An entity that is already inside isn't listed again, so the end of the shot reports its
    // leaving once.
    if (CombatEntity* target = Skill() ? CheckParam(other) : nullptr) AddOnce(_entities, *target);
}

void ShotSpike::InitialSet() {
    ShootArea::InitialSet();
    const Node* model = Skill() ? Skill()->Owner->EntityObj.Get() : nullptr;
    if (!model) return;
    // The model's own animator is passed over; the trigger goes to those on the nodes below it.
    for (engine::Animator* animator : model->AllBelow<engine::Animator>())
        if (&animator->Object() != model) animator->SetTrigger("Attack");
}

void ShotScreenFrozen::InitialSet() {
    ShootArea::InitialSet();
    // Set at each start, so a reused shot takes the present screen size. The collider is added if
    // the template lacks one.
    Object().GetOrAdd<engine::BoxCollider>().Size = XCommonTools::ScreenWorldSize();
}

void ShotExplode::InitialSet() {
    ShotBaseColorizable::InitialSet();
    // A reused shot may hit the same entities again.
    _targets.clear();
    if (OverrideLayer != -1) Object().SetLayer(OverrideLayer);
}

void ShotExplode::OnHit(Node& other, engine::Vector2, float) {
    BaseSkill* skill = Skill();
    CombatEntity* target = MonoComponent::EntityOf(other);
    // An unbeatable target is turned away before it is listed, so a later touch can still hit it
    // once that state has ended.
    if (!skill || !skill->Battle().InBattle() || !target || target->IsUnbeatable()) return;
    if ((target->Type == EntityType::HERO || target->IsMonster()) && AddOnce(_targets, *target))
        skill->OnCollisionEnter(*skill->Owner, *target, 0, CritType);
}

}   // namespace game::battle
