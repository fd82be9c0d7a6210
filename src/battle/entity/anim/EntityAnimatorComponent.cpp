/*
 * Drives the animator of an entity's model and measures its clips. OnInit finds the animator and
 * the skeleton and stores the lengths of the attack clips, so it has to run before an attack can
 * report its time. Parameters go to the animator but lengths come from the skeleton, and either
 * may be missing without the other. SetBool and SetTrigger don't look at Enabled; a caller that
 * must respect it tests it first.
 */
#include "battle/entity/anim/EntityAnimatorComponent.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/entity/CombatEntity.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Node.h"

namespace game::battle {

namespace {

// The clips of the triggers in ESkillAnimDefine::All.
constexpr std::string_view attackClips[] = {"attack",         "specialAttack1", "specialAttack2",
                                            "specialAttack3", "specialAttack4", "specialAttack5"};

template <class T>
T* FirstBelow(const engine::Node& root) {
    // A component on the root itself wins over those on the nodes below it.
    if (T* own = root.Get<T>()) return own;
    const std::vector<T*> found = root.AllBelow<T>(true);
    return found.empty() ? nullptr : found.front();
}

}   // namespace

void EntityAnimatorComponent::OnInit() { FindModel(*Entity->EntityObj); }

void EntityAnimatorComponent::FindModel(const engine::Node& root) {
    _animator = FirstBelow<engine::Animator>(root);
    _skeleton = FirstBelow<engine::Skeleton>(root);
    // Needs _skeleton from the line above, because GetAnimDuration asks it for the length.
    for (size_t i = 0; i < _attackLengths.size(); ++i) _attackLengths[i] = GetAnimDuration(attackClips[i]);
}

int EntityAnimatorComponent::PlayAttackAnim(int count, std::string_view skillAnim, float speed) {
    if (!Enabled || !_animator || count < 1) return 0;
    // Fires before the name is looked up, so a trigger outside the list is still sent, but 0 is
    // returned for it. The speed only scales the result and isn't applied here: a clip of 1 s at
    // speed 2 gives 500.
    SetTrigger(skillAnim);
    for (size_t i = 0; i < _attackLengths.size(); ++i)
        if (AnimationDefine::ESkillAnimDefine::All[i] == skillAnim)
            return engine::ToInt(_attackLengths[i] / speed * 1000.f);
    return 0;
}

void EntityAnimatorComponent::SetAnimPlaySpeed(float speed) {
    if (_animator) _animator->Speed = speed;
}

float EntityAnimatorComponent::GetAnimDuration(std::string_view animName) const {
    return _skeleton ? _skeleton->Duration(animName).value_or(0) : 0;
}

float EntityAnimatorComponent::GetAnimPlaySpeed() const { return _animator ? _animator->Speed : 0; }

// A clip of length zero counts as missing.
bool EntityAnimatorComponent::HasClip(std::string_view name) const { return GetAnimDuration(name) > 0; }

engine::Task<> EntityAnimatorComponent::PlayDeath() {
    SetBool(AnimationDefine::EAnimationParmeters::Die, true);
    SetBool(AnimationDefine::EAnimationParmeters::Walk, false);
    const engine::CancelToken token = TokenOf(CancelTokenType::Animation);
    // A clip of 1.2 s gives a wait of 1100 ms, which the Animation token can cut short.
    co_await engine::Delay(engine::ToInt(GetAnimDuration("dead") * 1000.f) - 100, token);
}

void EntityAnimatorComponent::SetBool(engine::EventName parameter, bool value) {
    if (_animator) _animator->SetBool(parameter, value);
}

void EntityAnimatorComponent::SetTrigger(engine::EventName parameter) {
    if (_animator) _animator->SetTrigger(parameter);
}

}   // namespace game::battle
