#pragma once

#include "battle/entity/ConditionType.h"

namespace game {
struct SkillCfg;
struct SkillConditionCfg;
}   // namespace game

// Decides whether a row of SkillCondition.csv holds: a chance, a state of an entity, or an event.
namespace game::battle::SkillConditionManager {

// `entity` is the one that a state row is tested on. A null row fails.
bool CheckCondition(const SkillCfg& skillCfg, CombatEntity* entity, const SkillConditionCfg* cfg,
                    ConditionType condType = ConditionType::None, const ConditionArgs& args = {});

float Roll();   // 0 to 10,000, both included
bool PercentCondition(int percent);

}   // namespace game::battle::SkillConditionManager
