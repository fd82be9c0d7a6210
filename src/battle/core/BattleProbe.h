#pragma once

#include "framework/hook/Hook.h"

namespace engine {
class Node;
}

namespace game::battle {

// Lets tests and benches watch what is over too quickly to be seen between two frames. The game leaves it empty.
struct BattleProbe : HookSet<BattleProbe> {
    OptionalHook<void(int skillId)> SkillCast;
    OptionalHook<void(int buffId)> BuffAdded;
    OptionalHook<void(engine::Node& object)> ShotFired;   // a shot, a beam, or an effect that can hit
};

}   // namespace game::battle
