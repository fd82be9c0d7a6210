#pragma once

#include "battle/effect/BaseEffectNode.h"

namespace engine {
class LineRenderer;
}

// The kinds of effect nodes, one for each `EffectType` that can be played.
namespace game::battle {

// Plays at a position, or where an object is at that moment.
class TargetEffect : public BaseEffectNode {
    engine::Task<> AsyncPlay(EffectArgs args) override;
};

// Only counts its time: the caller places and shows it.
class MulTargetEffect : public BaseEffectNode {
    engine::Task<> AsyncPlay(EffectArgs args) override;
};

// Moves with an object.
class FollowEffect : public BaseEffectNode {
    engine::Task<> AsyncPlay(EffectArgs args) override;
};

// Strikes from one position to another with all its `LightningBolt`s.
class ThunderEffect : public BaseEffectNode {
    engine::Task<> AsyncPlay(EffectArgs args) override;
    void CalEffectDuration() override {}
};

// Joins two entities by its `ShareLink` until it is released.
class LineEffect : public BaseEffectNode {
    engine::Task<> AsyncPlay(EffectArgs args) override;
};

// Flies to an entity's hit point, following it as it moves.
class MoveTowardsEffect : public BaseEffectNode {
    engine::Task<> AsyncPlay(EffectArgs args) override;
};

// Keeps the line of its object between the hit points of two entities, and its children "Effect1" and "Effect2" on
// them.
class ShareLink : public engine::Component {
public:
    void SetTarget(EffectTargetRef first, EffectTargetRef second);

    void OnCreated() override;
    void OnLate() override;

private:
    engine::LineRenderer* _line = nullptr;
    engine::Ref<engine::Node> _ends[2];
    EffectTargetRef _targets[2];
};

}   // namespace game::battle
