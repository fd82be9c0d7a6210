/*
 * Fires twice: first as an ordinary collision skill, then by a second Execute under its own cancel
 * token. The death of the first target cancels that token.
 */
#include "battle/skill/kinds/LaserSkill.h"

#include "battle/entity/CombatEntity.h"
#include "battle/entity/SkillConditionLogic.h"

namespace game::battle {

engine::Task<> LaserSkill::DoSkill(EntityRef target) {
    // Taken before the first firing, so a death during it already stops the second one.
    const engine::CancelToken token = CancelHandler().Token();
    SkillPosition.reset();
    if (const CombatEntity* first = FirstSkillTarget()) SkillPosition = first->HitPoint();
    OnBeginAttack();
    co_await CollisionSkill::DoSkill(target);
    // Only the second firing ends with the token, so that the owner's next cast can begin.
    co_await engine::Quiet(engine::WithToken(Execute(), token));
    if (!token.IsCancelled()) DestroySelf();
}

void LaserSkill::OnDead(CombatEntity& target) {
    target.RemoveConditionParam(ID, ConditionCounter::ExtraDamage);
    // The death of another target clears its counter but leaves the laser running.
    if (!FirstSkillTarget() || FirstSkillTarget() == &target) _cancelHandler.Cancel();
}

engine::CancelSource& LaserSkill::CancelHandler() {
    _cancelHandler.Fresh();
    return _cancelHandler;
}

void LaserSkill::OnAfterHit(CombatEntity& attacker, CombatEntity& target) {
    CollisionSkill::OnAfterHit(attacker, target);
    // The counter grows with each such hit, so three of them add 3000, until OnDead removes it.
    if (target.GetAttValue(AttrType::SkillDmgInc) > 0)
        target.IncConditionParam(ID, ConditionCounter::ExtraDamage, 1000);
}

}   // namespace game::battle
