/*
 * Turns a skill id into a skill object: the id finds a table row, the row's SkillType picks the
 * class, and the new object goes to the caller in a shared pointer. The row and the owner are
 * handed to the constructor by reference. Every failure is logged here and ends in a null pointer,
 * so callers have to test the result but need not log it again.
 */
#include "battle/skill/SkillFactory.h"

#include "battle/skill/kinds/AddBuffSkill.h"
#include "battle/skill/kinds/AreaBuff.h"
#include "battle/skill/kinds/AssignTargetSkill.h"
#include "battle/skill/kinds/BindSkill.h"
#include "battle/skill/kinds/ChangeFloor.h"
#include "battle/skill/kinds/ChargeSkill.h"
#include "battle/skill/kinds/ContinuousSkill.h"
#include "battle/skill/kinds/CreateDropItemSkill.h"
#include "battle/skill/kinds/DragonSummon1.h"
#include "battle/skill/kinds/DragonSummon2.h"
#include "battle/skill/kinds/GainBuff.h"
#include "battle/skill/kinds/HealChainSkill.h"
#include "battle/skill/kinds/LaserSkill.h"
#include "battle/skill/kinds/ParrotEnergySkill.h"
#include "battle/skill/kinds/ProjectileSkill.h"
#include "battle/skill/kinds/ReplaceHeroSkill.h"
#include "battle/skill/kinds/SelectSkill.h"
#include "battle/skill/kinds/ShootSkill.h"
#include "battle/skill/kinds/StealSkill.h"
#include "battle/skill/kinds/SummonCommonSkill.h"
#include "battle/skill/kinds/SummonJackCaptain.h"
#include "battle/skill/kinds/SummonWaveSkill.h"
#include "battle/skill/kinds/SwallowSkill.h"
#include "battle/skill/kinds/TargetSkill.h"
#include "battle/skill/kinds/ThunderSkill.h"
#include "battle/skill/kinds/TrapSkill.h"
#include "engine/core/Log.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"

namespace game::battle::SkillFactory {

namespace {

// Through the base's pointer, so that the kinds share one control block type and compile faster.
template <class Kind>
std::unique_ptr<BaseSkill> Make(const SkillCfg& row, CombatEntity& owner) {
    // Each kind must derive from BaseSkill and have a constructor that takes the row and the
    // owner. The object is later deleted through the base's pointer, so BaseSkill needs a virtual
    // destructor.
    return std::unique_ptr<BaseSkill>(new Kind(row, owner));
}

// A new kind needs its header above and a line in this switch. The column is a plain number cast
// to the enum, so a value that no enumerator has matches no case and reaches the log below.
std::unique_ptr<BaseSkill> MakeKind(const SkillCfg& row, CombatEntity& owner) {
    // No default, so the compiler reports a kind without a line.
    // clang-format off
    switch (ESkillType(row.SkillType)) {
        case ESkillType::Trajectory:
        case ESkillType::DirShoot:          return Make<ShootSkill>(row, owner);
        case ESkillType::Targetentity:
        case ESkillType::BlackHole:
        // Several kinds can share a class and still be told apart by their type: the life steal in
        // TDamageSystem, for one, asks for passive skills of the kind SpecialFlag.
        case ESkillType::SpecialFlag_AddWeapon:
        case ESkillType::SpecialFlag:       return Make<TargetSkill>(row, owner);
        case ESkillType::Charge:            return Make<ChargeSkill>(row, owner);
        // No include above is named after CollisionSkill. It arrives through another header, so
        // removing an include that seems unneeded can break this line.
        case ESkillType::Area:              return Make<CollisionSkill>(row, owner);
        case ESkillType::SummonWave:        return Make<SummonWaveSkill>(row, owner);
        case ESkillType::SummonCommon:      return Make<SummonCommonSkill>(row, owner);
        case ESkillType::TrapSkill:         return Make<TrapSkill>(row, owner);
        case ESkillType::Laser:             return Make<LaserSkill>(row, owner);
        case ESkillType::AssignTarget:      return Make<AssignTargetSkill>(row, owner);
        case ESkillType::Thunder:           return Make<ThunderSkill>(row, owner);
        case ESkillType::SelectTargets:     return Make<SelectSkill>(row, owner);
        case ESkillType::DropMonster:       return Make<DragonSummon1>(row, owner);
        case ESkillType::SummonMulti:       return Make<DragonSummon2>(row, owner);
        case ESkillType::ContinuousSkill:   return Make<ContinuousSkill>(row, owner);
        case ESkillType::HealChain:         return Make<HealChainSkill>(row, owner);
        case ESkillType::GainBuff:          return Make<GainBuff>(row, owner);
        case ESkillType::AreaBuff:          return Make<AreaBuff>(row, owner);
        case ESkillType::BindSkill:         return Make<BindSkill>(row, owner);
        case ESkillType::SwallowSkill:      return Make<SwallowSkill>(row, owner);
        case ESkillType::SummonJackCaptain: return Make<SummonJackCaptain>(row, owner);
        case ESkillType::ChangeFloor:       return Make<ChangeFloor>(row, owner);
        case ESkillType::CreateDropItem:    return Make<CreateDropItemSkill>(row, owner);
        case ESkillType::ParrotEnergy:      return Make<ParrotEnergySkill>(row, owner);
        case ESkillType::ReplaceHero:       return Make<ReplaceHeroSkill>(row, owner);
        case ESkillType::AddBuff:           return Make<AddBuffSkill>(row, owner);
        case ESkillType::Projectile:        return Make<ProjectileSkill>(row, owner);
        case ESkillType::Steal:             return Make<StealSkill>(row, owner);
        // This kind has no class. It is listed so that the compiler's check for unhandled kinds
        // stays quiet, and it leaves the switch for the same error as an unknown value.
        case ESkillType::SkillCast:         break;
    }
    // clang-format on
    engine::Log(engine::LogLevel::Error, "创建技能", row.ID, "失败，未实现技能类型:", row.SkillType);
    return nullptr;
}

}   // namespace

std::shared_ptr<BaseSkill> GenSkill(int skillID, CombatEntity& owner) {
    const SkillCfg* row = FindRow<SkillCfg>(skillID);
    // A row with the id 0 counts as no skill. The shared pointer is built from the raw pointer
    // because that constructor also takes an allocator for its control block. If MakeKind gave
    // null, the result still compares equal to null, though it owns a control block, so test the
    // pointer and not its use count.
    if (row && row->ID != 0)
        return {MakeKind(*row, owner).release(), std::default_delete<BaseSkill>(), engine::Recycling<BaseSkill>()};
    // A row that exists but has the id 0 is only a warning, while an id without a row is an error.
    if (row)
        engine::Log(engine::LogLevel::Warning, "创建技能", skillID, "失败，未实现技能类型");
    else
        engine::Log(engine::LogLevel::Error, "Skill Config Error: ", skillID);
    return nullptr;
}

}   // namespace game::battle::SkillFactory
