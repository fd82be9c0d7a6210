/*
 * Works out the amount of a parameter row and applies it to an entity's attribute. For life,
 * ChangeAttribute passes the amount in a fixed order through the debuff bonus, the cap at the
 * missing life, the shields, the rounding and heal bonus, and the charm or damage sharing, before
 * it writes the attribute and reports the change. A loss is negative on that path, but CheckShield
 * and ShareDamage take it as a positive number.
 */
#include "battle/entity/AttributeChange.h"

#include "battle/entity/DamageSharing.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/core/Log.h"

#include <cmath>

namespace game::battle::XCommonTools {

namespace {

constexpr size_t ID_KEY_FALG_VALUE_LEN = 3;

// Rates are in ten-thousandths: 2500 gives 1.25.
float FactorOf(const CombatEntity& entity, AttrType rate) { return 1 + entity.GetAttValueF(rate) / 10000.f; }

// Lets the mounter's defences take the damage. Returns the change of life that remains.
std::pair<float, EHurtType> CheckShield(CombatEntity& mounter, float hurt) {
    // Comes first, so that an unbeatable mounter spends neither blocks nor shield.
    if (mounter.IsUnbeatable()) return {0, EHurtType::Unbeatable};
    // One block stops a whole hit, whatever its size, and ShieldHP isn't touched: 3 blocks become
    // 2.
    if (const int blocks = mounter.GetAttValue(AttrType::ShieldNumb); blocks >= 1) {
        mounter.AttrComponent->SetValue(AttrType::ShieldNumb, {.Override = float(blocks - 1)});
        return {0, EHurtType::ShieldNumb};
    }
    // A shield of 30 against a hurt of 50 ends at 0 and lets -20 through; one of 80 keeps 30 and
    // lets nothing through.
    if (const float shield = mounter.GetAttValueF(AttrType::ShieldHP); shield > 0) {
        mounter.AttrComponent->SetValue(AttrType::ShieldHP, {.Override = std::max(shield - hurt, 0.f)});
        hurt = std::max(hurt - shield, 0.f);
    }
    return {-hurt, EHurtType::Damage};
}

float CheckHPIncRate(const CombatEntity* attacker, const CombatEntity& mounter, AttrType attribute, float value) {
    // The bonus is the attacker's, so a heal without one gets none. A HealAdd of 2000 turns 50
    // into 60.
    if (attribute == AttrType::HP && attacker && value > 0) return value * FactorOf(*attacker, AttrType::HealAdd);
    if (attribute == AttrType::ShieldHP) return value * FactorOf(mounter, AttrType::ShieldIncRate);
    return value;
}

// A charmed attacker heals instead, and linked monsters split the loss.
float RedirectLoss(CombatEntity* attacker, CombatEntity& mounter, float change) {
    // Only what got past the shields comes here, so a charmed hit has already worn them down.
    if (attacker && attacker->GetAttValue(AttrType::Charm) >= 1) return -change;
    MonsterEntity* monster = AsMonster(&mounter);
    return monster ? -float(ShareDamage(attacker, *monster, engine::ToInt(-change))) : change;
}

void ReportHpChange(CombatEntity* attacker, CombatEntity& mounter, int change) {
    SkillConditionLogic& logic = SkillConditionLogic::Ins();
    const int hp = mounter.GetAttValue(AttrType::HP);
    // HP has changed by now, so the old value is counted back: 70 after a change of -30 was 100.
    // The 64-bit difference can't overflow.
    logic.BeAttackerHPChange(attacker, &mounter, mounter.GetAttValue(AttrType::MaxHP),
                             engine::ClampToInt(int64_t(hp) - change), hp);
    // Needs a loss, so that a change of 0 doesn't report a dead mounter again.
    if (change < 0 && mounter.IsDead()) logic.ReportDeath(attacker, mounter);
}

}   // namespace

HurtResult ChangeAttribute(CombatEntity* attacker, CombatEntity& mounter, CfgArray<int> param, CfgArray<int> helpParam,
                           float hurtAddtion, BuffType buffType) {
    const auto attribute = AttrType(param[AttrParamIndex::Key]);
    const bool isLife = attribute == AttrType::HP;
    float amount = GetAttrByParam(param, helpParam, attacker, &mounter);
    if (attribute == AttrType::ShieldHP) amount *= FactorOf(mounter, AttrType::ShieldIncRate);

    float change = amount;
    EHurtType type = EHurtType::Damage;
    if (isLife) {
        if (buffType == BuffType::Debuff) change = (hurtAddtion + 1) * amount;
        // Healing stops at the missing life: at 80 of 100, a heal of 50 becomes 20. A loss passes
        // unchanged as long as HP isn't above MaxHP.
        const float room = std::floor(mounter.GetAttValueF(AttrType::MaxHP) - mounter.GetAttValueF(AttrType::HP));
        change = std::min(change, room);
        if (change < 0) std::tie(change, type) = CheckShield(mounter, -change);
    }
    // Rounding down makes a loss larger and a gain smaller: -110.5 becomes -111, and 20.5 becomes
    // 20.
    change = CheckHPIncRate(attacker, mounter, attribute, std::floor(change));
    if (isLife && change < 0) change = RedirectLoss(attacker, mounter, change);

    const int applied = engine::ToInt(mounter.AttrComponent->SetValue(attribute, {.Add = change}));
    if (isLife) ReportHpChange(attacker, mounter, applied);
    // The amount dates from before the debuff bonus, the cap and the shields, so it can differ
    // from what was applied. A rise of life is Hemophagia whatever caused it, even a charmed
    // attacker's hit.
    return {applied, engine::ToInt(amount), isLife && applied > 0 ? EHurtType::Hemophagia : type};
}

float GetAttrByParam(CfgArray<int> param, CfgArray<int> helpParam, CombatEntity* attacker, CombatEntity* mounter) {
    switch (AttrParamFlag(param[AttrParamIndex::Flag])) {
        case AttrParamFlag::Percent:
        case AttrParamFlag::CurPercent:
            return std::floor(GetAttrValue(mounter, param));
        case AttrParamFlag::HelpValue: {
            const auto source = EBuffHelpType(param[AttrParamIndex::Value]);
            // Here the value column names the entity that the help row is measured on. Other
            // sources, or an empty help row, give 0.
            if (helpParam.empty() || (source != EBuffHelpType::Mounter && source != EBuffHelpType::Caster)) return 0;
            return std::floor(GetAttrValue(source == EBuffHelpType::Mounter ? mounter : attacker, helpParam));
        }
        default:
            return float(param[AttrParamIndex::Value]);
    }
}

float GetAttrValue(CombatEntity* entity, CfgArray<int> row) {
    if (row.size() != ID_KEY_FALG_VALUE_LEN) {
        engine::Log(engine::LogLevel::Error, "GetAttrValue:ID_KEY_FALG_VALUE_LEN");
        return -1;
    }
    if (!entity) {
        engine::Log(engine::LogLevel::Error, "GetAttrValue:entity == null");
        return -1;
    }
    const auto attribute = AttrType(row[AttrParamIndex::Key]);
    const auto value = float(row[AttrParamIndex::Value]);
    switch (AttrParamFlag(row[AttrParamIndex::Flag])) {
        // A share of the base value, where CurPercent takes the current one: 2500 of 400 is 100.
        case AttrParamFlag::Percent:
            return entity->GetBaseValueF(attribute) * value / 10000.f;
        case AttrParamFlag::CurPercent:
            return entity->GetAttValueF(attribute) * value / 10000.f;
        default:
            return value;
    }
}

}   // namespace game::battle::XCommonTools
