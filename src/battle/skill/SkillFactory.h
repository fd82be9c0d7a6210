#pragma once

#include <memory>

namespace game::battle {

class BaseSkill;
class CombatEntity;

namespace SkillFactory {

// Makes the skill of a row for its owner. Logs and returns null if the row is missing or its kind has no class.
std::shared_ptr<BaseSkill> GenSkill(int skillID, CombatEntity& owner);

}   // namespace SkillFactory

}   // namespace game::battle
