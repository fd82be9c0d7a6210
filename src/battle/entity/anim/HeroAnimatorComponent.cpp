/*
 * Switches a hero's animator between standing, posing, walking and dying, and turns and scales his
 * object. The posture calls all go through SetPosture, which also restarts the idle clock;
 * OnUpdate60FPS advances that clock and OnUpdate hands it to the skill conditions. Facing is kept
 * in the sign of the object's x scale, so turning and resizing must each preserve what the other
 * has set.
 */
#include "battle/entity/anim/HeroAnimatorComponent.h"

#include "battle/core/XCommonTools.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/display/UIComponent.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Node.h"
#include "engine/text/Parse.h"
#include "tables/HeroFightCfg.h"

namespace game::battle {

using Parameter = AnimationDefine::EAnimationParmeters;

void HeroAnimatorComponent::OnUpdate() {
    if (_isIdle) SkillConditionLogic::Ins().TimeTick(Entity, IdleTime);
}

void HeroAnimatorComponent::OnUpdate60FPS() {
    if (_isIdle) IdleTime += engine::Clock::Dt();
}

void HeroAnimatorComponent::SetIdle() { SetPosture(false, false); }
void HeroAnimatorComponent::SetPose() { SetPosture(false, true); }

void HeroAnimatorComponent::SetPosture(bool isWalking, bool isPosing) {
    // Posing counts as idle too, so the clock also runs for a sleeping hero.
    _isIdle = !isWalking;
    // Even a repeated SetIdle starts the count again from zero.
    IdleTime = 0;
    SetBool(Parameter::Walk, isWalking);
    SetBool(Parameter::Pose, isPosing);
    // Taking up any posture also ends the death state that SetDie has set.
    SetBool(Parameter::Die, false);
}

void HeroAnimatorComponent::SetStop() {
    if (Enabled) SetBool(Parameter::Stop, true);
}

void HeroAnimatorComponent::SetHit() { SetTrigger(Parameter::Hit); }

engine::Task<> HeroAnimatorComponent::SetDie() {
    // Without an animator the task ends at once and no parameter changes.
    if (!_animator) co_return;
    SetBool(Parameter::Die, true);
    SetBool(Parameter::Walk, false);
    SetBool(Parameter::Pose, false);
    co_await engine::DelayReal(engine::ToInt(GetAnimDuration("dead") * 1000.f));
}

void HeroAnimatorComponent::UpdateAnimatorDir(int dir) {
    if (IsCanChangeDir) Face(dir);
}

// Goes straight to Face, so IsCanChangeDir doesn't hold it back.
void HeroAnimatorComponent::UpdateAnimatorDir() { Face(Entity->Camp == ECamp::Player ? -1 : 1); }

void HeroAnimatorComponent::Face(int dir) {
    engine::Node* object = Entity->EntityObj.Get();
    if (!object) return;
    engine::Vector3 scale = object->LocalScale();
    // Does nothing if he already faces that way: x = 1.2 with dir -1 becomes -1.2, and a second
    // call returns here. Without this test each call would flip him and his bars again. A dir of 0
    // counts as right.
    if ((scale.x < 0) == (dir < 0)) return;
    scale.x = -scale.x;
    object->SetLocalScale(scale);
    Entity->UIComponent->MirrorBars();
    XCommonTools::UpdateFollowEffectRootDir(object);
}

void HeroAnimatorComponent::SetModelScale(const HeroFightCfg& fight, int star, float otherRate) {
    engine::Node* object = Entity->EntityObj.Get();
    if (!object) return;
    const auto& scales = fight.CombatModelScale;
    // Star 1 reads the first entry, and a star beyond the list reads the last: with three scales,
    // star 5 takes index 2. An empty list or unreadable text gives 1.
    const float base =
        scales.empty() ? 1 : engine::ParseFloat(scales[std::min(size_t(star), scales.size()) - 1]).value_or(1);
    const float scale = base * otherRate;
    // Takes over the sign of the old x, since a plain positive scale would turn a hero who faces
    // left.
    object->SetLocalScale({std::copysign(scale, object->LocalScale().x), scale, scale});
}

void HeroAnimatorComponent::SetWalk() { SetPosture(true, false); }

engine::Task<> HeroAnimatorComponent::SetRelive() {
    if (!_animator) co_return;
    SetBool(Parameter::Die, false);
    SetTrigger(Parameter::Resurrection);
    co_await engine::DelayReal(engine::ToInt(GetAnimDuration("alive") * 1000.f));
}

float HeroAnimatorComponent::ScaleX() const { return _skeleton ? _skeleton->ScaleX() : 1; }

}   // namespace game::battle
