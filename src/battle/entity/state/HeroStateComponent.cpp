/*
 * Sets up a hero's states and what happens on entering and leaving them. Idle leads by itself to
 * Death when HP falls below 1, and to Sleep when the energy is used up. OnInit adds no transition
 * out of Sleep, so waking takes a SetState call, and the exit callback then undoes what falling
 * asleep did.
 */
#include "battle/entity/state/HeroStateComponent.h"

#include "battle/entity/HeroEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "engine/scene/Node.h"

namespace game::battle {

void HeroStateComponent::OnInit() {
    using enum StateType;
    AddState(
        Idle, "HeroIdleState", [this] { EnterIdle(); },
        [this] { AsHero(Entity)->AnimatorComponent->SetAnimPlaySpeed(1); });
    AddState(Death, "HeroDeathState", [this] { Entity->DeathComp->Death(DeathType::NormalKilled); });
    AddState(Perpare, "HeroPerpareState");
    AddState(Waiting, "HeroWaitingState");
    AddState(
        Sleep, "HeroSleepState", [this] { SetAsleep(true); }, [this] { SetAsleep(false); });

    AddDeathTransition(Idle, "HeroIdle2Death");
    AddTransition(Idle, Sleep, "HeroIdle2Sleep", [this] {
        // Energy counts only for a hero whose EnergyEnable is at least 1; without that test a zero
        // would put any hero to sleep.
        return Entity->GetAttValue(AttrType::EnergyEnable) >= 1 && Entity->GetAttValue(AttrType::Energy) < 1;
    });
}

void HeroStateComponent::EnterIdle() {
    SkillConditionLogic::Ins().EnterIdleState(Entity);
    HeroAnimatorComponent& animator = *AsHero(Entity)->AnimatorComponent;
    animator.SetIdle();
    animator.SetAnimPlaySpeed(1);
    Entity->BuffComponent->CheckRemove(EBuffRemoveType::Idle, 0, 0);
}

void HeroStateComponent::SetAsleep(bool isAsleep) {
    HeroAnimatorComponent& animator = *AsHero(Entity)->AnimatorComponent;
    // A hero with an energy bar is stopped by his empty bar instead.
    if (!isAsleep || Entity->GetAttValue(AttrType::MaxEnergy) < 1) {
        // Waking gives both back in any case, even if MaxEnergy has changed during the sleep.
        Entity->SetCanAttack(!isAsleep);
        animator.IsCanChangeDir = !isAsleep;
    }
    if (isAsleep)
        animator.SetPose();
    else
        animator.SetIdle();
    if (engine::Node* effect = Entity->EntityObj ? Entity->EntityObj->Child("Effect") : nullptr)
        effect->SetShown(isAsleep);
}

}   // namespace game::battle
