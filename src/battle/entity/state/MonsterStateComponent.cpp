/*
 * Builds a monster's states and runs its knock-back. SetRepel starts the slide and the caller
 * switches to Hit, whose entry raises IsRepeling; the end of the slide lowers it and asks for the
 * state to return to. Until then the flag also keeps the transition from Hit to Move shut.
 */
#include "battle/entity/state/MonsterStateComponent.h"

#include "battle/entity/MonsterEntity.h"
#include "battle/entity/anim/MonsterAnimatorComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "engine/tween/NodeTweens.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

void MonsterHitState::SetRepel(const CombatEntity& attacker, int repelDistance, StateType stateType) {
    const engine::Vector3 direction = (_monster.AnchorPosition() - attacker.AnchorPosition()).Normalized();
    // Repel and RepelResist are in ten-thousandths and repelDistance is in hundredths, whose
    // remainder the integer division drops: 250 gives 2, and with a Repel of 5000 and a resistance
    // of 2000 the push is 1.5 * 0.8 * 2 = 2.4 units.
    const float distance = (1 + float(attacker.GetAttValue(AttrType::Repel)) / 10000.f) *
                           (1 - float(_monster.GetAttValue(AttrType::RepelResist)) / 10000.f) *
                           float(repelDistance / 100);
    TweenPosition(*_monster.EntityObj, _monster.Position() + direction * distance, 0.2f)
        .OwnedBy(_monster)
        .OnDone([this, stateType] {
            IsRepeling = false;
            // A monster that died during the slide must stay dead, and SetState on the current
            // state would leave and enter it again.
            if (!_monster.IsDead() && _monster.StateComponent->GetStateType() != stateType)
                _monster.StateComponent->SetState(stateType);
        });
}

void MonsterHitState::OnEnter(ZkState* prev) {
    ZkState::OnEnter(prev);
    _monster.MonsterAnimatorComponent->SetIdle();
    IsRepeling = true;
}

void MonsterStateComponent::OnInit() {
    using enum StateType;
    MonsterEntity* monster = AsMonster(Entity);
    const auto march = [monster] {
        const CfgArray<int> moveType = monster->Config->MoveType;
        monster->MoveComponent->SetMoveMode(moveType.empty() ? EMoveType::TracePosition : EMoveType(moveType[0]));
    };
    const auto resetSpeed = [monster] { monster->MonsterAnimatorComponent->SetAnimPlaySpeed(1); };

    AddState(Move, "MonsterMoveState", march, resetSpeed);
    AddState(Death, "MonsterDeathState", [monster] { monster->DeathComp->Death(DeathType::NormalKilled); });
    AddState(Force, "MonsterForceState", {}, resetSpeed);
    AddState(Idle, "MonsterIdleState", [monster] { monster->MonsterAnimatorComponent->SetIdle(); });
    AddState(Perpare, "MonsterPerpareState");
    AddState(Waiting, "MonsterWaitingState");
    // HitState() casts this slot without a check, so it must hold a MonsterHitState.
    AddState(Hit, std::make_unique<MonsterHitState>(*monster));

    AddDeathTransition(Move, "MonsterMove2Death");
    AddDeathTransition(Force, "MonsterForce2Death");
    AddDeathTransition(Hit, "MonsterHit2Death");
    AddTransition(Hit, Move, "MonsterHit2Move", [this] { return !HitState().IsRepeling; });
    AddDeathTransition(Idle, "MonsterIdle2Death");
}

}   // namespace game::battle
