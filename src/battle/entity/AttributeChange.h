#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/buff/BuffDefine.h"
#include "framework/table/CfgArray.h"

// How a table's parameter row, [attribute, flag, value], changes an entity. This is the way buffs hurt and heal.
namespace game::battle {

class CombatEntity;

namespace XCommonTools {

struct HurtResult {
    int Applied = 0;   // the change that was made
    int Amount = 0;    // what the row asked for
    EHurtType Type = EHurtType::Damage;
};

// Applies the row to the mounter, through shields and shared damage. The attacker may be null and the help row empty.
// `hurtAddtion` is a debuff's bonus on changes of life: 0.1 is 10% more.
HurtResult ChangeAttribute(CombatEntity* attacker, CombatEntity& mounter, CfgArray<int> param, CfgArray<int> helpParam,
                           float hurtAddtion, BuffType buffType);

// Returns the row's amount, rounded down. With the flag HelpValue it is that of the help row.
float GetAttrByParam(CfgArray<int> param, CfgArray<int> helpParam, CombatEntity* attacker, CombatEntity* mounter);

// Returns the row's value, or that share of the entity's attribute. Logs and returns -1 for a bad row or no entity.
float GetAttrValue(CombatEntity* entity, CfgArray<int> row);

}   // namespace XCommonTools

}   // namespace game::battle
