#pragma once

#include "engine/math/Vector.h"

namespace game::battle {

class CombatEntity;

namespace XCommonTools {

// Throws a monster to the target in an arc: up in part1Time seconds, down in part2Time. Returns the seconds to wait
// for it, or 0 if the monster is null or already there.
float DisplayMove(CombatEntity* monster, engine::Vector3 target, float part1Time, float part2Time);

}   // namespace XCommonTools

}   // namespace game::battle
