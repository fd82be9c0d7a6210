#pragma once

#include "battle/entity/EntityList.h"

#include <vector>

namespace game::battle {

class BaseSkill;

enum class SightOrder { MinDistance, MinHp, Random };

// Picks a skill's targets among those that its owner can see, for maps with obstacles. Ours have none, so their skills
// use TargetFactory. A hero looks at all monsters, anybody else at the player's heroes. They must be within the skill's
// range, with no collider of the layer "Obstacle" in between. The first entry of FilterCondition is the number of
// targets here, and 99 means all.
EntityList SelectInSight(const BaseSkill& skill, SightOrder order);

}   // namespace game::battle
