#pragma once

#include "engine/core/value/Enum.h"

namespace game {

// The kind of thing that an id names, which follows from its range.
ENUM(RewardType, Item, Hero, TreasureChest, UnDefined = 100)

}   // namespace game
