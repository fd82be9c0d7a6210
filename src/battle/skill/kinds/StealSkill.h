#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

// A captain sends a thief to the other captain, who loses silver and perhaps a card. Three columns have a meaning of
// their own here: BuffCondition is the chance of a bonus and BuffId the bonus in silver, and BulletConfig is the chance
// of a card. TypeParams: [silver as a share of the captain's attack]. Chances and shares are in 1/10,000.
class StealSkill final : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return true; }
    BuffTable GetBuffCfg() const override { return {}; }

protected:
    engine::Task<> Execute() override;
    void DoSkillEffect() override {}

private:
    engine::Task<> Rob(EntityRef targetCaptain);
    void StealSliver(int targetInsID);
    void StealSkillList(int targetInsID);
};

}   // namespace game::battle
