/*
 * Runs the curve's clock forward each frame for an SRoute monster, and lets it stand while
 * GetSpeed() is 0, so a held monster goes on later from the same place.
 */
#include "battle/entity/move/MonsterMoveComponentAssist.h"

#include "battle/entity/MonoComponent.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/move/MonsterMoveComponent.h"

namespace game::battle {

void MonsterMoveComponentAssist::OnFrame() {
    if (MoveAssistType != EMoveAssistType::SRoute) return;
    const MonsterEntity* monster = AsMonster(MonoComponent::EntityOf(Object()));
    if (!monster || monster->MoveComponent->GetSpeed() <= 0) return;
    tempTime += engine::Clock::Dt();
    normallizeTime = tempTime / RoundTime;
    curveValue = Route.Evaluate(normallizeTime);
}

}   // namespace game::battle
