/*
 * Tops up a buff on the owner to match his side's energy counter.
 */
#include "battle/skill/kinds/ParrotEnergySkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/buff/BuffComponent.h"
#include "engine/math/Numbers.h"
#include "tables/SkillCfg.h"

namespace game::battle {

engine::Task<> ParrotEnergySkill::Execute() {
    const PlayerEntity* side = Battle().Entities().GetPlayerEntityByInsID(Owner->OwnerInsID);
    if (!side) return {};
    const int buffID = engine::ToInt(Config().TypeParams[0]);
    BuffComponent& buffs = *Owner->BuffComponent;
    // Copies he already has count, so with 2 copies and 5 energy it adds 3. Surplus copies stay if
    // the energy has dropped.
    for (int count = buffs.CountBuffs(buffID); count < side->ParrotEnergy; ++count)
        buffs.AddBuff(buffID, Owner, Owner, ID);
    return {};
}

}   // namespace game::battle
