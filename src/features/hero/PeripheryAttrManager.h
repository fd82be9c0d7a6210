#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/core/Combatant.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "framework/manager/BaseManager.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The attributes of the player's heroes outside of battles. The battle copies them, opponents get them with the match
// profile, and the hero windows show them. Call CalAllHeroSkillListAttr first, then UpdateAttr, then read the hero's
// attributes.
class PeripheryAttrManager final : public BaseManager<PeripheryAttrManager> {
public:
    // Collects the perks that the line-up has unlocked.
    void CalAllHeroSkillListAttr();
    // Works out the attributes that the hero has, or would have, at this level.
    void UpdateAttr(std::string_view uid, int lv, battle::CombatType type);

    // These return null or nullopt for a hero who was never updated.
    battle::AttributeComponent* GetAttrComponent(std::string_view uid);
    std::optional<battle::AttributeValues> GetAllAttrs(std::string_view uid);
    // Only those that differ from their defaults.
    std::optional<battle::AttributeValues> GetAttrDict(std::string_view uid);

private:
    engine::OrderedMap<std::string, std::unique_ptr<battle::AttributeComponent>> _attributeComponentDict;
    std::vector<int> _skillListIds;
};

}   // namespace game
