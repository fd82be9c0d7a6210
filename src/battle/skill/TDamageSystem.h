#pragma once

#include "battle/core/BattleDefine.h"

namespace game {
struct SkillCfg;
}

namespace game::battle {

class AttributeComponent;
class BaseSkill;
class CombatEntity;

// Works out the numbers of one hit; the skill applies them. Shared damage is in entity/DamageSharing.h.
namespace TDamageSystem {

struct HitResult {
    int Hurt = 0;
    int Hemophagia = 0;   // life that the attacker steals
    int FightBack = 0;    // damage that returns to the attacker
    EHurtType Type = EHurtType::None;
};

// `dmgAddition` is what the shot brings: 0.1 is 10% more. A blocked hit uses up one of the target's blocks, and dodges
// and crits are reported to passive skills.
HitResult Process(const BaseSkill& skill, CombatEntity& attacker, CombatEntity& target, float dmgAddition,
                  ESkillCrit critType);

// Each of these rolls the dice.
bool IsDodge(const CombatEntity& target);
bool IsKilled(const CombatEntity& attacker);
bool IsCrit(ESkillCrit critType, const CombatEntity& attacker);
bool IsHemophagia(const CombatEntity& attacker);
int CalculateAttrbuteByHurt(CombatEntity& attacker, CombatEntity& target, int hurt);   // the life steal

// Nothing in the game calls this yet.
float CalculateWeaponDamageAddition(const SkillCfg& skillCfg, AttributeComponent& attrComponent, float skillDamage);

}   // namespace TDamageSystem

}   // namespace game::battle
