/*
 * Chooses the points first, then makes a monster at each and copies a monster owner's path
 * progress and power-up to it.
 */
#include "battle/skill/kinds/SummonCommonSkill.h"

#include "battle/entity/MonsterEntity.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/skill/TargetFactory.h"
#include "tables/SkillCfg.h"

namespace game::battle {

void SummonCommonSkill::DoSummon() {
    if (!HasParams(3)) return;
    // A negative count becomes 0, because the conversion to size_t below would turn it into a huge
    // number.
    const int place = Config().SkillPosition, count = std::max(IntParam(1), 0);
    const engine::RecycledVector<engine::Vector3> points =
        place >= SkillPlace::FirstPlacement ? Finder().GetPositions(place, count, Owner->Camp)
                                            : engine::RecycledVector<engine::Vector3>(size_t(count), Owner->Position());
    const MonsterEntity* parent = AsMonster(Owner);
    for (const engine::Vector3 point : points) {
        // Checked before each monster, so the rest are dropped once the owner is gone.
        if (!IsOwnerPresent()) return;
        MonsterEntity& monster = SummonFromRow(IntParam(0), point);
        if (GetTypeParamsCfg()[2] > 0) ShowSummonEffect(monster);
        if (!parent) continue;
        // Copied after SummonFromRow, which has already run OnBorn.
        monster.MoveComponent->NextPathsIdx = parent->MoveComponent->NextPathsIdx;
        monster.MoveComponent->GoWhere = parent->MoveComponent->GoWhere;
        if (parent->PowerUp) monster.PowerUp = parent->PowerUp;
    }
}

}   // namespace game::battle
