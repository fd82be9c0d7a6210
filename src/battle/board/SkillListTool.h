#pragma once

#include "battle/board/SelectableSkill.h"
#include "battle/board/SkillListDefine.h"
#include "battle/core/BattleDefine.h"
#include "framework/table/CfgArray.h"

#include <string_view>
#include <vector>

namespace game::battle {

class CombatEntity;
class SideRows;
class SkillSelectionManager;

// Applies the effects of the rows of SkillList.csv to one side. A malformed row is logged and does nothing.
namespace SkillListTool {

void DoSkillList(SkillSelectionManager& cards, const SkillListCfg& card, int playerInsID);
void DoSkillList(SkillSelectionManager& cards, int id, int playerInsID);
// Undoes one application. Heroes, silver and changed columns stay.
void RemoveSkillList(SkillSelectionManager& cards, const SkillListCfg& card, int playerInsID);

// Whether another one of this card would change nothing for a side: it sets what the side has already, or is only good
// for later captain levels.
bool IsUseless(const SkillListCfg& card, bool isHeld, bool hasNextLevel);

// Gives a new hero or monster the attribute cards that its owner holds for all of that kind.
void ApplyTakenCards(const SkillSelectionManager& cards, CombatEntity& entity, ESkillTarget kind);

// `values` holds one cell for each field, joined by '#'. Returns false, and changes nothing, if they don't pair up.
bool OverrideColumns(SideRows& rows, int playerInsID, ETableType table, int rowId, CfgArray<std::string_view> fields,
                     std::string_view values);

// The automatic choice: adds up to `times` more indexes of the offer to `chosen`, and returns it. It prefers the
// highest quality, then the highest AiWeight.
std::vector<int> AotuSelect(const std::vector<SelectableSkill>& selectableSkills, std::vector<int> chosen, int times);

}   // namespace SkillListTool

}   // namespace game::battle
