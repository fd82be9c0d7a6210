/*
 * Gives a summon its Idle and Death states and starts it in Idle at once, so it needs no later
 * call to begin. AddMoveState can add walking on top, and relies on the Idle state that OnInit has
 * made.
 */
#include "battle/entity/state/SummonStateComponent.h"

#include "battle/entity/SummonEntity.h"
#include "battle/entity/anim/SummonAnimatorComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

void SummonStateComponent::OnInit() {
    auto* summon = static_cast<SummonEntity*>(Entity);
    AddState(StateType::Idle, "SummonIdleState", [summon] { summon->SummonAnimatorComponent->SetIdle(); });
    AddState(StateType::Death, "SummonDeathState", [summon] { summon->DeathComp->Death(DeathType::NormalKilled); });
    AddDeathTransition(StateType::Idle, "SummonIdle2Death");
    SetState(StateType::Idle);
}

void SummonStateComponent::AddMoveState() {
    using enum StateType;
    // A second call changes nothing, so the transitions aren't doubled.
    if (GetState(Move)) return;
    auto* summon = static_cast<SummonEntity*>(Entity);
    const auto stands = [summon] { return EMoveType(summon->Config->MoveType[0]) == EMoveType::Stand; };
    AddState(
        Move, "SummonMoveState", [summon] { summon->SummonAnimatorComponent->SetWalk(); },
        [summon] { summon->SummonAnimatorComponent->SetAnimPlaySpeed(1); });
    // This check and the next are opposites, so the summon settles in one pose.
    AddTransition(Idle, Move, "SummonIdle2Move", [stands] { return !stands(); });
    AddTransition(Move, Idle, "SummonMove2Idle", stands);
    AddDeathTransition(Move, "SummonMove2Death");
}

}   // namespace game::battle
