/*
 * Hits the owner as strike 0 and leaves the rest to the detached chain: a link count of 4 adds at
 * most three more strikes.
 */
#include "battle/skill/kinds/HealChainSkill.h"

#include "battle/entity/CombatEntity.h"

namespace game::battle {

engine::Task<> HealChainSkill::Execute() {
    OnBeginAttack();
    co_await Prepare();
    if (!IsOwnerPresent()) co_return;
    Strike(*Owner, 0);
    StartChain(Owner->Camp, 1, GetLinkCount());
}

void HealChainSkill::Strike(CombatEntity& target, int) { OnCollisionEnter(*Owner, target); }

}   // namespace game::battle
