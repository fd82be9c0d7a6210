#pragma once

#include "battle/core/SideRows.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/table/CfgArray.h"

#include <string_view>

namespace game::battle {

class CombatEntity;
class HeroEntity;

// What entities and skills ask of the sides' skill cards. SkillSelectionManager implements it.
class SkillCards {
public:
    virtual ~SkillCards() = default;

    // Gives a side its card pool, unless it has one.
    virtual void OnPlayerCreated(int playerInsID) = 0;
    // Offers the local player a choice of cards.
    virtual void Upgrade(int upgradeLv) = 0;

    // Take a card and apply its effect; give it back and undo what can be undone.
    virtual void SelectSkillList(int skillId, int playerInsID) = 0;
    virtual void RemoveSkillList(int skillId, int playerInsID) = 0;
    // Returns card id → times taken, for the cards that the side holds.
    virtual engine::OrderedMap<int, int> GetSelectSkillList(int playerInsID) const = 0;
    // Returns the extra hit points that a breakthrough of this side's monsters takes.
    virtual int GetDamageAddition(int playerInsID) const = 0;

    // Apply the owner's attribute cards to a newcomer.
    virtual void HerosCreated(HeroEntity& hero) = 0;
    virtual void MonsterBorned(CombatEntity& monster) = 0;
    // Gives the parrots their energy after a merge. Either hero may be null.
    virtual void OnHeroCombine(CombatEntity* fromEntity, CombatEntity* toEntity) = 0;

    // Overrides columns of one of the side's rows. `tableID` is [1 for a skill or 2 for a buff, row id], and `values`
    // holds one cell for each field, joined by '#'.
    virtual void SetSkillAttrbute(int insID, CfgArray<int> tableID, CfgArray<std::string_view> fields,
                                  std::string_view values) = 0;

    SideRows Rows;
    int UpgradePrice = 0;   // what the local player paid for his last captain level
};

}   // namespace game::battle
