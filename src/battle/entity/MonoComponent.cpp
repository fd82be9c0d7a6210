/*
 * Forwards the engine's physics, frame and late steps to the bound entity, slowing the logic and
 * late ticks to one per Interval.
 */
#include "battle/entity/MonoComponent.h"

#include "battle/entity/CombatEntity.h"
#include "engine/scene/Node.h"

namespace game::battle {

CombatEntity* MonoComponent::EntityOf(const engine::Node& object) {
    const MonoComponent* mono = object.Above<MonoComponent>();
    return mono ? mono->CombatEntity : nullptr;
}

void MonoComponent::SetEntity(battle::CombatEntity* entity) {
    CombatEntity = entity;
    Uid = entity ? entity->InsID : 0;
    Cid = entity ? entity->ID : 0;
}

void MonoComponent::OnPhysics() {
    if (CombatEntity) CombatEntity->PhysicsTick();
}

void MonoComponent::OnFrame() {
    // The clock runs even while no entity is bound. CombatEntity is tested again below, because
    // the logic tick may unbind it.
    if (_logicClock.Tick() && CombatEntity) CombatEntity->Tick();
    if (CombatEntity) CombatEntity->FrameTick();
}

void MonoComponent::OnLate() {
    if (_lateClock.Tick() && CombatEntity) CombatEntity->LateTick();
}

}   // namespace game::battle
