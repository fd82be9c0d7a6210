/*
 * Moves a summon round its target: SetCircleTarget takes the radius and restarts the clock, and
 * OnUpdate then places the summon afresh from the time passed, so it follows a target that moves.
 */
#include "battle/entity/move/SummonMoveComponent.h"

#include "battle/entity/SummonEntity.h"
#include "engine/core/Clock.h"
#include "engine/scene/Node.h"
#include "tables/XMonsterCfg.h"

#include <cmath>
#include <numbers>

namespace game::battle {

void SummonMoveComponent::OnUpdate() {
    if (!_target) return;
    _time += engine::Clock::Dt();
    CircleMove();
}

void SummonMoveComponent::SetCircleTarget(CombatEntity& targetEntity) {
    const CfgArray<int> moveType = static_cast<SummonEntity*>(Entity)->Config->MoveType;
    _radius = moveType.size() > 1 ? float(moveType[1]) : 1;
    _target = targetEntity;
    _time = 0;
    CircleMove();
}

void SummonMoveComponent::CircleMove() {
    if (!_target->EntityObj || !Entity->EntityObj) return;
    // Radius 2 at speed 1 turns one radian a second, a full circle in about 6.3 seconds.
    const float angle = std::fmod(_radius * _time * GetSpeed() * 0.5f, 2 * std::numbers::pi_v<float>);
    Entity->EntityObj->SetPosition(_target->Position() +
                                   engine::Vector3{std::cos(angle), std::sin(angle), 0} * _radius);
}

}   // namespace game::battle
