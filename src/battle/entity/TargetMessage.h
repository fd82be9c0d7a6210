#pragma once

#include "battle/entity/EntityRef.h"
#include "engine/core/event/Dispatcher.h"
#include "engine/math/Vector.h"

#include <memory>
#include <vector>

namespace game::battle {

class BaseSkill;

// A message of the battle's dispatcher about a skill and its target.
struct TargetMessage : engine::Message {
    EntityRef attacker, target;
    std::weak_ptr<BaseSkill> skill;
    std::vector<engine::Vector3> Positions;
};

}   // namespace game::battle
