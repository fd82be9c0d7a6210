#pragma once

#include <string>

// Describes attribute bonuses in the player's language.
namespace game::EquipTool {

// Writes a bonus as "+30" or "-12.5%", without the sign if `isAbsolute`. `addType` is the flag of the bonus and
// `attrType` the Flag of the attribute's row: only a flat bonus (1) on an amount (1) is not a percentage.
std::string GetAddAttrValue(int addType, int attrType, int value, bool isAbsolute = true);

// Describes a SkillList row by its own text (with `useTextCfg`, if it has one) or else by its first bonus, such as
// "Attack  +10%". Returns an empty string for a row that has neither.
std::string GetDetailShowWithSkillListId(int skillListId, bool useTextCfg, bool onlyValue);

}   // namespace game::EquipTool
