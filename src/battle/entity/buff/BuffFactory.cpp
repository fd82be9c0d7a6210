/*
 * Picks the buff class for a row's BuffType; BuffComponent::AddBuff adds nothing on a null result.
 */
#include "battle/entity/buff/BuffFactory.h"

#include "battle/entity/buff/AttrBuff.h"
#include "battle/entity/buff/VariableAttrBuff.h"
#include "tables/XBuffCfg.h"

namespace game::battle::BuffFactory {

// The buff keeps a reference to config and not a copy, so the row must outlive it.
std::shared_ptr<BaseBuff> GenBuff(const XBuffCfg& config, CombatEntity& mounter, CombatEntity* caster, int skillInsId) {
    switch (BuffType(config.BuffType)) {
        case BuffType::GainBuff:
        case BuffType::Debuff:
            return engine::MakeRecycled<AttrBuff>(config, mounter, caster, skillInsId);
        case BuffType::ShareDamageBuff:
            return engine::MakeRecycled<ShareDamageBuff>(config, mounter, caster, skillInsId);
        case BuffType::VariableAttrBuff:
            return engine::MakeRecycled<VariableAttrBuff>(config, mounter, caster, skillInsId);
        case BuffType::ChangeQualityBuff:
            return engine::MakeRecycled<SpecialBuff>(config, mounter, caster, skillInsId);
    }
    // Reached by a value that is none of the cases above, such as 5.
    return nullptr;
}

}   // namespace game::battle::BuffFactory
