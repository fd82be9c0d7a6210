#include "battle/entity/state/InvincibleFrameComponent.h"

#include "battle/entity/CombatEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/core/Clock.h"

namespace game::battle {

void InvincibleFrameComponent::SetInvinciblee(bool isInvincible) {
    Entity->AttrComponent->SetValue(AttrType::Unbeatable, {.Add = isInvincible ? 1.f : -1.f});
}

void InvincibleFrameComponent::OnFixedUpdate() {
    if (_remainingTime <= 0) return;
    _remainingTime -= engine::Clock::FixedDt;
    if (_remainingTime <= 0) SetInvinciblee(false);
}

void InvincibleFrameComponent::SetInvincibleeForTime(int millisecond) {
    if (millisecond <= 0) return;
    // The timer lowers the counter only once, so a call while it runs must not raise it again.
    if (std::exchange(_remainingTime, float(millisecond) / 1000.f) <= 0) SetInvinciblee(true);
}

}   // namespace game::battle
