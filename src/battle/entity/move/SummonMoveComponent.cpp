#include "battle/entity/move/SummonMoveComponent.h"

#include "battle/entity/CombatEntity.h"
#include "engine/core/Clock.h"
#include "engine/scene/Node.h"

#include <cmath>
#include <numbers>

namespace game::battle {

void SummonMoveComponent::SetCircleTarget(CombatEntity& targetEntity) {
    _target = targetEntity;
    _time = 0;
    CircleMove();
}

void SummonMoveComponent::OnUpdate() {
    if (!_target) return;
    _time += engine::Clock::Dt();
    CircleMove();
}

void SummonMoveComponent::CircleMove() {
    if (!_target->EntityObj || !Entity->EntityObj) return;
    const float angle = std::fmod(_radius * _time * GetSpeed() * 0.5f, 2 * std::numbers::pi_v<float>);
    Entity->EntityObj->SetPosition(_target->Position() +
                                   engine::Vector3{std::cos(angle), std::sin(angle), 0} * _radius);
}

}   // namespace game::battle
