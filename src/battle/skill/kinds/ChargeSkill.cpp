/*
 * Plays the rush animation through the windup, puts the monster into charge movement and then
 * watches it frame by frame. The watch ends when the monster stops moving, leaves the charge mode
 * or runs out of time. If it is still moving then, it walks on, its first skill's cooldown is
 * reset and the end point is reported.
 */
#include "battle/skill/kinds/ChargeSkill.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/anim/MonsterAnimatorComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "battle/skill/SkillComponent.h"
#include "data/DataManager.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

engine::Task<> ChargeSkill::Execute() {
    MonsterEntity* monster = AsMonster(Owner);
    if (!monster) {
        engine::Log(engine::LogLevel::Error, "冲锋单位不是怪物!");
        co_return;
    }
    monster->MonsterAnimatorComponent->SetRush();
    co_await Prepare();
    if (!IsOwnerPresent()) co_return;
    monster->MonsterAnimatorComponent->ResetAttackTrigger();
    monster->MoveComponent->ChargeToPos({});

    // The owner is checked first because `monster` is a raw pointer. For the same reason isMoving
    // has to stand before isCharging in the loop condition.
    const auto isMoving = [this, monster] {
        return IsOwnerPresent() && monster->StateComponent->GetStateType() == StateType::Move;
    };
    const auto isCharging = [monster] { return monster->MoveComponent->MoveType() == EMoveType::Charge; };
    // The table value is in milliseconds: 2500 allows 2.5 seconds of charge.
    const float mostSeconds = float(DataManager::GlobalInt("BossAttackStayTime")) / 1000.f;
    for (float seconds = 0; seconds < mostSeconds && isMoving() && isCharging(); seconds += engine::Clock::Dt())
        co_await engine::NextFrame(TokenOf(CancelTokenType::Skill));
    // In this mode it would stand there until a blow moved it.
    if (IsOwnerPresent() && isCharging()) monster->MoveComponent->BackToLastState();
    // Asked again after the mode may have been switched back: a monster in another state keeps its
    // animation and cooldown, and no end point is reported.
    if (!isMoving()) co_return;

    monster->MonsterAnimatorComponent->SetWalk();
    const CfgArray<int> skillIds = monster->Config->SkillID;
    if (BaseSkill* first = skillIds.empty() ? nullptr : OwnerSkills().GetSkillByID(skillIds[0])) first->ResetCDTime();
    const engine::Vector3 end = monster->AnchorPosition();
    OnShootFinished({&end, 1});
}

}   // namespace game::battle
