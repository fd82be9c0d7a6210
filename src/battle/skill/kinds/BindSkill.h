#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// A pirate holds one enemy: the skill's buffs go on it, and he does nothing else for as long as they last, at least two
// seconds. SkillEffect: [a line between the two].
class BindSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
    void DoSkillEffect() override {}

private:
    float Bind(CombatEntity& target);   // returns the seconds
};

}   // namespace game::battle
