/*
 * Runs an attack in fixed order, from preparation through the shots to the release effect, for
 * heroes and monsters.
 */
#include "battle/skill/kinds/ShootSkill.h"

#include "battle/entity/CombatEntity.h"

namespace game::battle {

bool ShootSkill::CanRelease() {
    return CheckCD() && (Owner->Type == EntityType::HERO || Owner->IsMonster()) && IsOwnerFit();
}

engine::Task<> ShootSkill::Execute() {
    OnBeginAttack();
    co_await Prepare();
    co_await Shoot();
    DoReleaseEffect();
}

}   // namespace game::battle
