#include "battle/skill/kinds/TrapSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/skill/TDamageSystem.h"

namespace game::battle {

void TrapSkill::OnRemove() {
    CollisionSkill::OnRemove();
    Battle().Context.Messages.Send(BattleEventType::TrapFinished, engine::EventName(InsID));
}

engine::Task<> TrapSkill::Execute() {
    co_await Prepare();
    co_await Shoot();
    DoReleaseEffect();
}

void TrapSkill::OnHit(CombatEntity& attacker, CombatEntity& target, float dmgAddition, ESkillCrit critType) {
    const TDamageSystem::HitResult hit = TDamageSystem::Process(*this, attacker, target, dmgAddition, critType);
    if (hit.Hurt > 0) DoDamage(target, hit.Hurt, hit.Type);
    AddBuff(attacker, &target);
}

}   // namespace game::battle
