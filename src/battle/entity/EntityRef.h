#pragma once

#include "engine/core/Ref.h"

namespace game::battle {

class CombatEntity;

// Tests true only during the life in which it was made: a release ends it, although the object may be reused. A dead
// monster is not released until its death animation is over, so test IsDead() as well.
using EntityRef = engine::Ref<CombatEntity>;

}   // namespace game::battle
