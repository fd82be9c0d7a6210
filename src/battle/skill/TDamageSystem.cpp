/*
 * Takes a hit through a fixed chain of checks, where the first that applies decides the result: a
 * finished battle, a monster as attacker, a block, a dodge, an instant kill, and at last the
 * damage formula. The order matters, because a block is used up, dice are rolled and events are
 * raised along the way. The result only carries numbers; the target's life is not changed here.
 * Rates are stored in ten-thousandths.
 */
#include "battle/skill/TDamageSystem.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "battle/skill/SkillConditionManager.h"
#include "tables/SkillCfg.h"

#include <cmath>

namespace game::battle::TDamageSystem {

namespace {

using SkillConditionManager::PercentCondition;

float Rate(const CombatEntity& entity, AttrType type) { return float(entity.GetAttValue(type)) / 10000.f; }

// Rounds down, but never to nothing: any value other than 0 gives at least 1.
int FloorAtLeastOne(float value, bool isSomething) {
    // So 7.9 gives 7 and 0.4 gives 1. With the flag set, a negative value gives 1 too.
    return std::max(engine::ToInt(std::floor(value)), isSomething ? 1 : 0);
}

int GetBaseDamage(const BaseSkill& skill, const CombatEntity& attacker) {
    const CfgArray<int> row = skill.GetAttrDamageCfg();
    // A row with fewer than three entries gives a base of 0, and the formula then ends in no
    // damage.
    if (row.size() < 3) return 0;
    const auto attribute = AttrType(row[AttrParamIndex::Key]);
    const float factor = skill.GetAttrDamage();
    switch (AttrParamFlag(row[AttrParamIndex::Flag])) {
        case AttrParamFlag::CurPercent:
            // The minimum depends on the factor alone, so an attribute of 0 still gives 1 when the
            // factor is not 0.
            return FloorAtLeastOne(factor * float(attacker.GetAttValue(attribute)), factor != 0);
        case AttrParamFlag::Percent:
            return FloorAtLeastOne(factor * attacker.GetBaseValueF(attribute), factor != 0);
        default:
            return row[AttrParamIndex::Value];
    }
}

// The attacker's bonus for each stack of a state on the target.
float StateBonus(const CombatEntity& attacker, AttrType bonus, const CombatEntity& target, AttrType state) {
    const int perStack = attacker.GetAttValue(bonus);
    // With 500 for each stack and 3 stacks the bonus is 0.15. The product is taken in 64 bits
    // because two large attributes could overflow an int.
    return perStack >= 1 ? float(int64_t(perStack) * target.GetAttValue(state)) / 10000.f : 0;
}

float GetAddition(const BaseSkill& skill, const CombatEntity& attacker, const CombatEntity& target, float addition) {
    // Bond skills go without the attacker's general bonuses, but the state bonuses and the
    // target's own rates below still count for them.
    if (!skill.IsBondingSkill) {
        addition += Rate(attacker, AttrType::DmgInc);
        if (target.Type == EntityType::Boss) addition += Rate(attacker, AttrType::BossDamage);
        if (target.Type == EntityType::Monster) addition += Rate(attacker, AttrType::NormalMonsterDamage);
        const PlayerEntity* player = skill.Battle().Entities().Player;
        if (attacker.Camp == ECamp::Player && player)
            addition += Rate(attacker, AttrType::DmgByPlayerLV) * float(player->Lv);
    }
    addition += StateBonus(attacker, AttrType::EnemyBurningHurtAdd, target, AttrType::Burning);
    addition += StateBonus(attacker, AttrType::EnemyPoisoningHurtAdd, target, AttrType::Poisoning);
    addition += float(target.GetConditionParam(skill.ID, ConditionCounter::ExtraDamage).value_or(0)) / 10000.f;
    if (!target.IsDead()) {
        addition += Rate(target, AttrType::InjuredHurtRate);
        // The shield is subtracted from the sum of the bonuses and is no factor of its own:
        // bonuses of 0.5 and a shield of 0.25 leave 0.25.
        addition -= Rate(target, AttrType::Shield);
    }
    return addition;
}

HitResult ApplyFormula(const BaseSkill& skill, CombatEntity& attacker, CombatEntity& target, float dmgAddition,
                       ESkillCrit critType) {
    HitResult hit{.Type = EHurtType::Damage};
    const int base = GetBaseDamage(skill, attacker);
    float multiplier = 1;
    // The base is read before the crit event and the additions after it, so attributes that a
    // passive skill changes in response affect only the latter. The event is also raised when the
    // target then proves unbeatable.
    if (!skill.IsBondingSkill && IsCrit(critType, attacker)) {
        SkillConditionLogic::Ins().OnEventOnCrit(&attacker, &target);
        hit.Type = EHurtType::Crit;
        multiplier = 1 + Rate(attacker, AttrType::CritDmg);
    }
    if (target.IsUnbeatable()) return {.Type = EHurtType::Unbeatable};

    // All additions share one factor, and the crit is another: a base of 100, a crit damage of
    // 5000 and additions of 0.5 give 100 * 1.5 * 1.5 = 225.
    const float raw = multiplier * float(base) * (1 + GetAddition(skill, attacker, target, dmgAddition));
    hit.Hurt = FloorAtLeastOne(raw, raw != 0);
    // Both numbers come from the rounded damage. Unlike the damage, the part that returns to the
    // attacker has no minimum of 1.
    hit.Hemophagia = CalculateAttrbuteByHurt(attacker, target, hit.Hurt);
    hit.FightBack = engine::ToInt(Rate(target, AttrType::FightBack) * float(hit.Hurt));
    return hit;
}

}   // namespace

HitResult Process(const BaseSkill& skill, CombatEntity& attacker, CombatEntity& target, float dmgAddition,
                  ESkillCrit critType) {
    if (skill.Battle().IsFinished()) return {};
    // A hit by a monster or boss carries no numbers, and it neither rolls dice nor uses up a
    // block.
    if (attacker.Type == EntityType::Monster || attacker.Type == EntityType::Boss) return {.Type = EHurtType::Damage};
    if (const int blocks = target.GetAttValue(AttrType::ShieldNumb); blocks >= 1) {
        target.AttrComponent->SetValue(AttrType::ShieldNumb, {.Override = float(blocks - 1)});
        return {.Type = EHurtType::ShieldNumb};
    }
    // A hit from the target's own camp cannot be dodged, and no number is rolled for it.
    if (attacker.Camp != target.Camp && IsDodge(target)) {
        SkillConditionLogic::Ins().OnEventOnDodge(&attacker, &target);
        return {.Type = EHurtType::Dodge};
    }
    // The damage is exactly the life that is left. The formula is skipped, so there is no crit,
    // life steal or damage returned.
    if (target.IsMonster() && !skill.IsBondingSkill && target.CanSeckill() && IsKilled(attacker))
        return {.Hurt = target.GetAttValue(AttrType::HP), .Type = EHurtType::Seckill};
    return ApplyFormula(skill, attacker, target, dmgAddition, critType);
}

bool IsDodge(const CombatEntity& target) { return PercentCondition(target.GetAttValue(AttrType::Dodge)); }

bool IsKilled(const CombatEntity& attacker) { return PercentCondition(attacker.GetAttValue(AttrType::OneHitKillRate)); }

bool IsCrit(ESkillCrit critType, const CombatEntity& attacker) {
    // A forced result is returned without a roll.
    if (critType == ESkillCrit::Crit || critType == ESkillCrit::NoCrit) return critType == ESkillCrit::Crit;
    return PercentCondition(attacker.GetAttValue(AttrType::CritRate));
}

bool IsHemophagia(const CombatEntity& attacker) {
    if (attacker.GetAttValue(AttrType::HP) >= attacker.GetAttValue(AttrType::MaxHP)) return false;
    return SkillConditionManager::Roll() <= float(attacker.GetAttValue(AttrType::BloodSuckRate));
}

int CalculateAttrbuteByHurt(CombatEntity& attacker, CombatEntity& target, int hurt) {
    if (hurt == 0 || !IsHemophagia(attacker)) return 0;
    float stolen = Rate(attacker, AttrType::BloodSuckHealRate) * float(hurt);
    const CfgArray<int> bonus = SkillComponent::Of(attacker).CheckSpecialSkill(
        &attacker, &target, ConditionType::SuckBlood, ESkillType::SpecialFlag);
    // With a damage of 1000 and a heal rate of 1000, 100 is stolen, and a bonus of 2000 makes it
    // 120.
    if (bonus.size() >= 3 && AttrType(bonus[AttrParamIndex::Key]) == AttrType::BloodSuckHealRate)
        stolen *= 1 + float(bonus[AttrParamIndex::Value]) / 10000.f;
    // Once the roll has succeeded, at least 1 is stolen, even at a heal rate of 0.
    return FloorAtLeastOne(stolen, true);
}

float CalculateWeaponDamageAddition(const SkillCfg& skillCfg, AttributeComponent& attrComponent, float skillDamage) {
    float sum = 0;
    for (const CfgArray<int> row : skillCfg.AddType)
        if (row.size() == 2) sum += float(attrComponent.GetValue(AttrType(row[0]))) / 10000.f * float(row[1]);
    return sum * skillDamage;
}

}   // namespace game::battle::TDamageSystem
