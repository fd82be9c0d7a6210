/*
 * Passes to the laser's skill each opponent who enters the trigger or leaves it, with SkillContact
 * deciding who counts and turning away contacts while there is no skill.
 */
#include "battle/bullet/hit/LaserWiringBullet.h"

#include "battle/bullet/hit/SkillContact.h"
#include "battle/skill/BaseSkill.h"

namespace game::battle {

void LaserWiringBullet::Init(BaseSkill& skill) { _bulletSkill = skill; }

void LaserWiringBullet::OnTriggerEnter(engine::Collider& other) {
    if (CombatEntity* target = SkillContact::OpposingEntity(_bulletSkill.Get(), other))
        _bulletSkill->OnCollisionEnter(*_bulletSkill->Owner, *target);
}

void LaserWiringBullet::OnTriggerExit(engine::Collider& other) { SkillContact::ReportExit(_bulletSkill.Get(), other); }

}   // namespace game::battle
