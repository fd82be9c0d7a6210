/*
 * Animates a summon by switching its walk state, firing its attacks and turning its skeleton. An
 * attack first passes its speed to the animator and then takes the shared path, which fires the
 * trigger and returns the length.
 */
#include "battle/entity/anim/SummonAnimatorComponent.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/entity/CombatEntity.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Numbers.h"

namespace game::battle {

using Parameter = AnimationDefine::EAnimationParmeters;

void SummonAnimatorComponent::SetIdle() { SetWalking(false); }

void SummonAnimatorComponent::SetWalking(bool isWalking) {
    if (!Enabled) return;
    SetBool(Parameter::Walk, isWalking);
    SetBool(Parameter::Die, false);
}

engine::Task<> SummonAnimatorComponent::RepeatAttack(int count) {
    const int lengthMs = engine::ToInt(GetAnimDuration("attack") * 1000.f);
    const engine::CancelToken token = TokenOf(CancelTokenType::Animation);
    // The length is measured once and each round waits it out before the next trigger: three
    // rounds of a 500 ms clip take about 1.5 s.
    for (int i = 0; i < count; ++i) {
        SetTrigger(AnimationDefine::ESkillAnimDefine::Attack);
        co_await engine::Delay(lengthMs, token);
    }
}

int SummonAnimatorComponent::PlayAttackAnim(int count, std::string_view skillAnim, float speed) {
    // Set before the trigger fires, so that the clip starts at the speed by which the returned
    // length is divided.
    if (Enabled && _animator) _animator->SetFloat(Parameter::AnimSpeed, speed);
    return EntityAnimatorComponent::PlayAttackAnim(count, skillAnim, speed);
}

void SummonAnimatorComponent::SetWalk() { SetWalking(true); }

void SummonAnimatorComponent::SetHit() {
    if (Enabled) SetTrigger(Parameter::Hit);
}

void SummonAnimatorComponent::SetAttack(int count) {
    // Spawned and not awaited, so the caller goes on while the attacks repeat.
    if (Enabled) Spawn(*Entity, RepeatAttack(count));
}

void SummonAnimatorComponent::SetAnimatorDir(engine::Vector3 dir) {
    // The models face left at scale 1, so moving right needs -1. A purely vertical direction gives
    // 1, and a zero vector keeps the old facing.
    if (IsCanChangeDir && _skeleton && dir != engine::Vector3{}) _skeleton->SetScaleX(dir.x > 0 ? -1 : 1);
}

}   // namespace game::battle
