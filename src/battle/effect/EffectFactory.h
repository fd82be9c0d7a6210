#pragma once

#include <string_view>

namespace engine {
class Node;
class Particles;
}   // namespace engine

namespace game::battle {

class BaseEffectNode;

// Makes the scene objects of effects.
class EffectFactory {
public:
    // Makes the node of the row's kind below `parent`. A missing row, kind or asset is logged, and gives a node without
    // `Eobj`.
    static BaseEffectNode& GenEffect(int eftCid, engine::Node& parent);

    // Nothing in the game calls these yet.

    // Effects outside the pool. They log a missing asset and return null.
    static engine::Node* CreateCommEffectGO(std::string_view path, engine::Node* parent);
    static engine::Particles* CreateCommEffect(std::string_view path, engine::Node* parent);
    static engine::Particles* CreateBuffLinkEffect(engine::Node* parent);
    static engine::Particles* CreateCobwebBindingEffect(engine::Node* parent);
};

}   // namespace game::battle
