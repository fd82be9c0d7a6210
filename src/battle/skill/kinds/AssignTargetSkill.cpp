/*
 * Turns to the target, waits out the windup, refreshes the target and then passes it straight to
 * the collision handler, if there still is one.
 */
#include "battle/skill/kinds/AssignTargetSkill.h"

#include "battle/entity/CombatEntity.h"

namespace game::battle {

engine::Task<> AssignTargetSkill::Execute() {
    UpdateEntityDir(Target.Get());
    co_await Prepare();
    if (!IsOwnerPresent()) co_return;
    UpdateTarget();
    DoReleaseEffect();
    DoPerpareEffect();
    if (Target) OnCollisionEnter(*Owner, *Target);
}

}   // namespace game::battle
