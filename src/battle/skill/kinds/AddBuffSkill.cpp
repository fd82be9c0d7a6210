/*
 * Puts the buff of the first TypeParam on the attack targets that are still alive, without waiting
 * for anything. A row without parameters does nothing.
 */
#include "battle/skill/kinds/AddBuffSkill.h"

#include "battle/entity/CombatEntity.h"
#include "engine/math/Numbers.h"

namespace game::battle {

engine::Task<> AddBuffSkill::Execute() {
    if (GetTypeParamsCfg().empty()) return {};
    const int buffID = engine::ToInt(GetTypeParamsCfg()[0]);
    for (const EntityRef& target : GetAttackTargets())
        if (target && !target->IsDead()) target->AddBuff(buffID, target.Get(), Owner, InsID);
    return {};
}

}   // namespace game::battle
