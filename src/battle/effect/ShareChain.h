#pragma once

#include "battle/effect/BaseEffectNode.h"

#include <vector>

namespace game::battle {

class EffectManager;

// The entities of one camp that share damage, each joined by a line to the one before.
class ShareChain {
public:
    void Add(EffectManager& effects, EffectTarget& entity, int effectID);
    // Removes the entity's first entry and joins its neighbours.
    void Remove(EffectManager& effects, const EffectTarget& entity);
    void Clear(EffectManager& effects);

private:
    struct ShareEffectNode {
        EffectTargetRef Entity;
        EffectRef Effect;   // the line from the previous member; the first one has no line
    };

    std::vector<ShareEffectNode> _members;
};

}   // namespace game::battle
