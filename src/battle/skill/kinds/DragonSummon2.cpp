/*
 * Summons the monster of the first TypeParam with a splash. It asks for one point but loops over
 * the answer, because an area with fixed points returns all of them.
 */
#include "battle/skill/kinds/DragonSummon2.h"

#include "battle/effect/EffectManager.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/TargetFactory.h"
#include "tables/SkillCfg.h"

namespace game::battle {

void DragonSummon2::DoSummon() {
    constexpr int splashEffect = 97;
    if (!HasParams(2) || !Owner->IsMonster()) return;
    for (const engine::Vector3 point : Finder().GetPositions(Config().SkillPosition, 1, Owner->Camp)) {
        SummonFromRow(IntParam(0), point);
        EffectManager::Ins()->ShowEffect(splashEffect, point);
    }
}

}   // namespace game::battle
