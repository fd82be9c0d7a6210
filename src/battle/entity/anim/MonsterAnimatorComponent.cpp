/*
 * Animates a monster from birth to death and shrinks or regrows its model. OnInit picks the model
 * and remembers which clips it has, so that hits and attacks without a clip are skipped. SetDie
 * locks out walking and idling until OnRelease lifts the lock and readies the component for the
 * next life. Scaling works on the animator's own node, while turning works on the skeleton.
 */
#include "battle/entity/anim/MonsterAnimatorComponent.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/core/XCommonTools.h"
#include "battle/entity/CombatEntity.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Callback.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Node.h"
#include "engine/tween/NodeTweens.h"

namespace game::battle {

using Parameter = AnimationDefine::EAnimationParmeters;

namespace {

constexpr float vanishSeconds = 0.3f;

}   // namespace

void MonsterAnimatorComponent::OnInit() {
    _flyingFishParent = Entity->EntityObj->Child("FlyingFishParent");
    const engine::Node* model = _flyingFishParent ? _flyingFishParent->Child("Skeleton") : nullptr;
    // Has to come before the lines below, which measure clips on the skeleton it finds. Without
    // the nested "Skeleton" node the search starts at the entity's own object.
    FindModel(model ? *model : *Entity->EntityObj);
    _jumpMs = engine::ToInt(GetAnimDuration("jump") * 1000.f);
    _hasHitClip = HasClip("hit");
    _hasAttackClip = HasClip("attack");
}

// The scale is put back before the tweens are killed, because the test asks those same tweens
// whether a change was cut off halfway.
void MonsterAnimatorComponent::OnRelease() {
    // The next life resets only the root's scale, and the model may be a child.
    if (AnimIsPlaying() && _animator) Model().SetLocalScale(Entity->DefaultScale);
    _changeSmallTweener.Kill();
    _changeLargeTweener.Kill();
    _isDying = false;
    SetAnimPlaySpeed(1);
}

void MonsterAnimatorComponent::SetIdle() { SetWalking(false); }
void MonsterAnimatorComponent::SetWalk() { SetWalking(true); }

void MonsterAnimatorComponent::SetWalking(bool isWalking) {
    // A late walk or idle call would otherwise clear Die and break off the death.
    if (!Enabled || _isDying) return;
    SetBool(Parameter::Walk, isWalking);
    SetBool(Parameter::Die, false);
    // Both walking and idling end a rush.
    SetBool(Parameter::Rush, false);
}

void MonsterAnimatorComponent::SetRush() {
    if (Enabled) SetBool(Parameter::Rush, true);
}

void MonsterAnimatorComponent::SetSnake(bool isSnake) {
    if (Enabled) SetBool(Parameter::Snake, isSnake);
}

void MonsterAnimatorComponent::SetHit() {
    if (Enabled && _hasHitClip) SetTrigger(Parameter::Hit);
}

void MonsterAnimatorComponent::PlayJumpAnim() {
    if (Enabled) SetTrigger(Parameter::Jump);
}

int MonsterAnimatorComponent::PlayAttackAnim(int count, std::string_view skillAnim, float speed) {
    // The "attack" clip decides for all triggers: without it, special attacks aren't fired either.
    return _hasAttackClip ? EntityAnimatorComponent::PlayAttackAnim(count, skillAnim, speed) : 0;
}

void MonsterAnimatorComponent::ResetAttackTrigger() {
    if (!_animator) return;
    // Clears the whole list, as nothing records which trigger was fired last.
    for (const std::string_view trigger : AnimationDefine::ESkillAnimDefine::All) _animator->ResetTrigger(trigger);
}

engine::Task<> MonsterAnimatorComponent::SetDie() {
    _isDying = true;
    // PlayDeath waits for the clip's length at normal speed, so a slowed or hastened monster has
    // to return to 1 first.
    SetAnimPlaySpeed(1);
    return PlayDeath();
}

engine::Task<> MonsterAnimatorComponent::PlayBornAnim() {
    if (!Enabled || !HasClip("born")) co_return;
    SetTrigger(Parameter::Born);
    const engine::CancelToken token = TokenOf(CancelTokenType::Animation);
    co_await engine::Delay(engine::ToInt(GetAnimDuration("born") * 1000.f), token);
}

void MonsterAnimatorComponent::SetAnimatorDir(engine::Vector3 targetPoint) {
    const float dx = targetPoint.x - Entity->AnchorPosition().x;
    const float facing = dx < 0 ? -1 : 1;
    // Targets less than 0.5 away sideways don't turn it, which keeps it from flickering when it
    // stands almost level with them. From x = 3, a target at 2.6 changes nothing, and one at 1
    // gives the facing -1.
    if (!_skeleton || std::abs(dx) < 0.5f || _skeleton->ScaleX() == facing) return;
    // This parent is mirrored along y, not x, together with the skeleton's turn.
    if (_flyingFishParent) _flyingFishParent->SetLocalScale({1, facing, 1});
    _skeleton->SetScaleX(facing);
    XCommonTools::UpdateFollowEffectRootDir(Entity->EntityObj.Get());
}

engine::Node& MonsterAnimatorComponent::Model() const { return _animator ? _animator->Object() : *Entity->EntityObj; }

void MonsterAnimatorComponent::AnimDisappear(engine::Callback<void()> onComplete) {
    // A refused call drops its onComplete without calling it.
    if (AnimIsPlaying()) return;
    _changeSmallTweener = TweenScale(Model(), 0.f, vanishSeconds)
                              .Ease(engine::EaseType::QuartOut)
                              .OwnedBy(*Entity)
                              .OnDone(std::move(onComplete));
}

void MonsterAnimatorComponent::AnimAppear(engine::Callback<void()> onComplete) {
    // Only a growth already under way blocks this; a running shrink doesn't.
    if (_changeLargeTweener) return;
    _changeLargeTweener = TweenScale(Model(), Entity->DefaultScale, vanishSeconds)
                              .Ease(engine::EaseType::QuartIn)
                              .OwnedBy(*Entity)
                              .OnDone(std::move(onComplete));
}

}   // namespace game::battle
