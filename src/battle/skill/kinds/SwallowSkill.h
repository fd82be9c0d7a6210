#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

class MonsterEntity;

// A monster eats the last of its targets that is of no higher quality, and grows.
// TypeParams: [share of the victim's life in 1/10,000, gain of PlayerSize, seconds of the flight];
// SkillEffect: [a flying effect].
class SwallowSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return CheckReleaseStateAndCD() && GetSwallowTarget(); }

protected:
    engine::Task<> Execute() override;
    void DoSkillEffect() override {}

private:
    MonsterEntity* GetSwallowTarget();
};

}   // namespace game::battle
