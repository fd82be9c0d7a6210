#pragma once

#include "battle/entity/EntityRef.h"
#include "battle/entity/move/MoveComponent.h"

namespace game::battle {

// Moves a summon in a circle around a target.
class SummonMoveComponent final : public MoveComponent {
public:
    void OnUpdate() override;
    void OnRelease() override { _target = nullptr; }

    // Nothing in the game calls this yet.
    void SetCircleTarget(CombatEntity& targetEntity);

private:
    void CircleMove();

    float _radius = 1;
    float _time = 0;
    EntityRef _target;
};

}   // namespace game::battle
