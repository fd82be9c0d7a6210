#pragma once

#include "engine/core/Ref.h"

namespace engine {
class Node;
}

namespace game::battle {

// The scene objects that the battle's things hang under. What is parked under a Hide child is far out of sight.
struct EntityRoots {
    struct Pair {
        engine::Ref<engine::Node> Root, Show, Hide;
    };

    EntityRoots();   // finds or creates them all

    Pair Player;   // heroes, tiles and parked bullet groups
    Pair Monster, Drop, EarnFloating;
    Pair Summon;   // also map entities
    engine::Ref<engine::Node> Public;
    Pair Warning;
};

}   // namespace game::battle
