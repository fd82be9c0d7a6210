/*
 * Lets an effect hit on behalf of the skill that Init hands over. Init must come before the
 * contacts, since it sets the layer and clears the list of those already hit. A thrown bullet
 * accepts entries while its physics clock is below ColliderTime. The delayed one switches its
 * collider on and off in pulses, and both pass through HitOnce, which stops repeated hits.
 */
#include "battle/bullet/hit/ThrownBullet.h"

#include "battle/bullet/hit/SkillContact.h"
#include "battle/core/LayerUtility.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/core/Clock.h"
#include "engine/physics/Collider.h"

namespace game::battle {

namespace {

// Returns -1 for owners who leave the template's layer alone.
int LayerFor(const BaseSkill& skill) {
    const CombatEntity& owner = *skill.Owner;
    if (owner.Camp == ECamp::Opponent) return LayerUtility::SpeEnemyBulletLayer();
    if (owner.IsMonster()) {
        const CfgArray<int> filter = skill.GetFilterConditiontCfg();
        // Only the first filter entry is looked at, and an empty filter counts as not random.
        const bool isRandom = !filter.empty() && ETargetType(filter[0]) == ETargetType::Random;
        return isRandom ? LayerUtility::SpeEnemyBulletLayer() : LayerUtility::EnemyBulletLayer();
    }
    const bool isCrew =
        owner.Type == EntityType::Summon || owner.Type == EntityType::HERO || owner.Type == EntityType::Pet;
    return isCrew ? LayerUtility::PlayerBulletLayer() : -1;
}

}   // namespace

void ThrownBullet::Init(std::shared_ptr<BaseSkill> skill) {
    _bulletSkill = std::move(skill);
    if (const int layer = _bulletSkill ? LayerFor(*_bulletSkill) : -1; layer != -1) Object().SetLayer(layer);
    _hasHurtEntity.clear();
    // Starting one step below zero lets the first physics step bring the clock to 0.
    _colliderTimer = -engine::Clock::FixedDt;
}

void ThrownBullet::OnPhysics() { _colliderTimer += engine::Clock::FixedDt; }

void ThrownBullet::OnTriggerEnter(engine::Collider& other) {
    // Contacts before the first step count as time 0, so a ColliderTime of 0 lets nothing hit.
    if (std::max(_colliderTimer, 0.f) >= ColliderTime) return;
    if (CombatEntity* target = SkillContact::OpposingEntity(_bulletSkill.get(), other)) HitOnce(*target);
}

void ThrownBullet::OnTriggerExit(engine::Collider& other) { SkillContact::ReportExit(_bulletSkill.get(), other); }

void ThrownBullet::HitOnce(CombatEntity& target) {
    if (std::ranges::find(_hasHurtEntity, target.InsID) != _hasHurtEntity.end()) return;
    // Noted before the hit, so that contacts caused by the hit itself can't repeat it.
    _hasHurtEntity.push_back(target.InsID);
    _bulletSkill->OnCollisionEnter(*_bulletSkill->Owner, target);
}

void DelayPeriodBullet::Init(std::shared_ptr<BaseSkill> skill) {
    ThrownBullet::Init(std::move(skill));
    _colliderTimer = _delayTimer = _intervalTimer = 0;
    _times = 0;
    _col = Object().Get<engine::Collider>();
    if (_col) _col->SetEnabled(false);
}

void DelayPeriodBullet::OnPhysics() {
    if (!_col || _times >= Times) return;
    constexpr float dt = engine::Clock::FixedDt;
    _delayTimer += dt;
    if (_delayTimer < DelayTime) return;

    // Tested before time is added. With steps of 0.02 and ColliderTime 0.05, the collider is open
    // at 0, 0.02 and 0.04 and closes at 0.06. Even an Interval of 0 keeps it closed for one step
    // between pulses.
    const bool isOpen = _colliderTimer < ColliderTime;
    _col->SetEnabled(isOpen);
    _colliderTimer += dt;
    if (isOpen) return;

    _intervalTimer += dt;
    if (_intervalTimer < Interval) return;
    _colliderTimer = _intervalTimer = 0;
    ++_times;
    // Forgetting the ids lets the next pulse hit the same entities again.
    _hasHurtEntity.clear();
}

void DelayPeriodBullet::OnTriggerEnter(engine::Collider& other) {
    if (!SkillContact::CanHit(_bulletSkill.get())) return;
    CombatEntity* target = MonoComponent::EntityOf(other.Object());
    if (target && target->Camp != _bulletSkill->Owner->Camp) HitOnce(*target);
}

}   // namespace game::battle
