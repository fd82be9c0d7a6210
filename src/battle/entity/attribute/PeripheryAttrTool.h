#pragma once

#include "battle/core/BattleDefine.h"
#include "data/hero/HeroData.h"

#include <span>
#include <vector>

namespace game::battle {

class AttributeComponent;

// Works out the attributes that a hero brings into a battle: from his level, the perks of his line-up, its racial bond
// and the player's collection. The player's heroes and the computer's use the same steps.
namespace PeripheryAttrTool {

using Entries = std::vector<KFValue>;

// The SkillList rows that the pirates and sea monsters have reached with their levels. Duplicates count twice.
std::vector<int> CollectSkillListIds(const HeroList& lineUp);

Entries GetHeroLvAttr(const HeroData& hero, int lv);
// The bonuses of those rows that are meant for this hero or his camp.
Entries GetSkillListAttr(const HeroData& hero, std::span<const int> skillListIds);
Entries GetBondsAttr(const HeroList& lineUp, const HeroData& hero);
Entries GetHeroGlobalAttr(const HeroData& hero, const HeroList& collection);
Entries GetHeroTechAttr();   // of the player's technologies

// Level and perks, and in a main battle the bond and the local player's collection too.
Entries GetHeroEntries(const HeroData& hero, int lv, std::span<const int> skillListIds, const HeroList& lineUp,
                       CombatType type);

// Adds the flat entries first, then the percentages of the result. Entries with other flags are ignored.
void AddAttr2Component(AttributeComponent& component, const Entries& entries);
// Starts from the table's defaults, adds the entries and makes the result the base values.
void Recompute(AttributeComponent& component, const Entries& entries);

}   // namespace PeripheryAttrTool

}   // namespace game::battle
