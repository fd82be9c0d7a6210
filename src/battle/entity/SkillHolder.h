#pragma once

#include "battle/entity/BaseComponent.h"
#include "battle/entity/ConditionType.h"
#include "engine/core/task/Task.h"

#include <vector>

namespace game::battle {

class BaseSkill;

enum class ESkillAI { Hero, Enemy, MapEntity };

// A skill whose buff goes to the heroes on the neighbouring cells.
struct CellBuffSkill {
    int BuffID = 0;
    int InsID = 0;      // of the skill
    int EffectID = 0;   // shown on those cells; 0 for no effect
};

// What an entity asks of its skills. The battle makes a SkillComponent for each entity; this is its lower face.
// While it is not enabled, no new cast starts.
class SkillHolder : public BaseComponent {
public:
    // Adds the component that casts this entity's skills on every physics step, and returns it.
    virtual BaseComponent& AddSkillAI(ESkillAI kind) = 0;
    virtual void SetAIActive(bool isActive) = 0;

    // They return null when no skill was added. The holder owns the skill.
    virtual BaseSkill* AddSkill(int skillID, bool isTriggeringNow) = 0;
    virtual BaseSkill* AddSpecialSkill(int skillID) = 0;
    virtual void MarkBondingSkill(BaseSkill& skill) = 0;
    virtual void Clear() = 0;
    virtual std::vector<CellBuffSkill> GetCellBuffSkills() const = 0;

    // Initialises the cool-down of every initiative skill, and sets it to its initial value.
    virtual void InitSkillCD() = 0;

    // For a captain, who casts by hand. The cast has no target.
    virtual bool CanRelease(BaseSkill& skill) = 0;
    virtual engine::Task<> Cast(BaseSkill& skill) = 0;
    virtual int GetInitCD(const BaseSkill& skill) const = 0;
    virtual int GetSkillCD(const BaseSkill& skill) const = 0;

    // Offers an event to the passive skills. Returns whether any of them reacted.
    virtual bool CheckPassiveSkill(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                                   const ConditionArgs& args = {}) = 0;
};

}   // namespace game::battle
