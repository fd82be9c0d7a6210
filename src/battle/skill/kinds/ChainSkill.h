#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// Jumps from one monster to the next, 100 ms apart, and strikes nobody twice in one cast. The chain goes on after the
// cast has ended. SkillEffect: [the bolt of a link]; the count of FilterCondition is the number of strikes.
class ChainSkill : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

protected:
    void DoSkillEffect() override {}
    int GetLinkCount() const;
    // Makes the strikes from number `first` to `max` - 1 among the camp's monsters.
    void StartChain(ECamp camp, int first, int max);
    virtual void Strike(CombatEntity& target, int times) = 0;

private:
    engine::Task<> RunChain(ECamp camp, int first, int max);
};

}   // namespace game::battle
