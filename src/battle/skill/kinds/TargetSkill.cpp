#include "battle/skill/kinds/TargetSkill.h"

#include "battle/entity/CombatEntity.h"
#include "battle/skill/TargetFactory.h"

namespace game::battle {

namespace {

// Pirates are drawn at random, dead ones too, so a second try can succeed.
constexpr int maxSelections = 52;

}   // namespace

engine::Task<> TargetSkill::Execute() {
    OnBeginAttack();
    for (int tries = 0; tries < maxSelections && !HasLivingTarget() && Finder().GetTargetCount(Owner) >= 1; ++tries) {
        UpdateTarget();
        if (SkillTargets.empty()) break;
    }
    if (!FirstSkillTarget()) co_return;
    if (HasLivingTarget()) {
        co_await Prepare();
        co_await Shoot();
    }
    DoReleaseEffect();
}

bool TargetSkill::HasLivingTarget() const { return FirstSkillTarget() && !FirstSkillTarget()->IsDead(); }

}   // namespace game::battle
