#pragma once

#include "battle/entity/buff/BaseBuff.h"

namespace game::battle {

// Only a mark: the monsters of a camp that carry one split every hit among them (see DamageSharing.h). It never ticks.
using ShareDamageBuff = BaseBuff;

namespace BuffFactory {

// Returns null for a BuffType without a class.
std::shared_ptr<BaseBuff> GenBuff(const XBuffCfg& config, CombatEntity& mounter, CombatEntity* caster, int skillInsId);

}   // namespace BuffFactory

}   // namespace game::battle
