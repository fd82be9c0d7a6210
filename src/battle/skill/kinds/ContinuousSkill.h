#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Shows its SkillEffects again and again after the cast; effects that can hit do the damage. With SkillPosition 1 each
// round picks a target. TypeParams: [rounds, milliseconds between them].
class ContinuousSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    engine::Task<> Execute() override;
    void DoSkillEffect() override {}

private:
    engine::Task<> Repeat(int times, int delayMs);
    void ShowRound();
};

}   // namespace game::battle
