#pragma once

#include "battle/entity/EntityRef.h"
#include "engine/core/Recycling.h"

namespace game::battle {

// Such lists are built and copied for every cast and hit.
using EntityList = engine::RecycledVector<EntityRef>;

}   // namespace game::battle
