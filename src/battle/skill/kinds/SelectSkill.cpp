/*
 * Waits for the preparation, then picks its targets afresh and runs the collision on each one that
 * is still there.
 */
#include "battle/skill/kinds/SelectSkill.h"

#include "battle/entity/CombatEntity.h"
#include "tables/SkillCfg.h"

namespace game::battle {

engine::Task<> SelectSkill::Execute() {
    co_await Prepare();
    if (!IsOwnerPresent()) co_return;
    DoReleaseEffect();
    DoPerpareEffect();
    UpdateTarget();
    // Over a copy: a hit can set this skill off again.
    for (const EntityRef& target : TargetList(SkillTargets))
        if (target) OnCollisionEnter(*Owner, *target);
}

void SelectSkill::PlayAttackAnimation() {
    if (Owner->Type != EntityType::Captain && Owner->Type != EntityType::Summon) CollisionSkill::PlayAttackAnimation();
}

// Damage equal to the remaining life is lethal: 50 against 50 HP.
bool SelectSkill::IsLethal(const CombatEntity& target, int damage) const {
    return target.GetAttValue(AttrType::HP) <= damage;
}

// With a target type of Self the buff goes to the owner, whoever was struck.
void SelectSkill::CheckAddBuff(CombatEntity* target) {
    AddBuff(*Owner, EAttackTargetType(Config().TargetType) == EAttackTargetType::Self ? Owner : target);
}

}   // namespace game::battle
