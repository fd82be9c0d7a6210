#pragma once

#include "battle/entity/BaseComponent.h"
#include "battle/entity/anim/AnimationDefine.h"
#include "engine/core/Ref.h"
#include "engine/core/task/Task.h"

#include <string_view>

namespace engine {
class Animator;
class Node;
class Skeleton;
}   // namespace engine

namespace game::battle {

// Turns what an entity does into parameters of its model's animator, and tells how long the clips take. With a model
// that lacks an animator or a clip, nothing is played and the length is 0.
class EntityAnimatorComponent : public BaseComponent {
public:
    void OnInit() override;

    // Fires a trigger of ESkillAnimDefine and returns the milliseconds that one clip takes at this speed.
    virtual int PlayAttackAnim(int count, std::string_view skillAnim, float speed);
    void SetAnimPlaySpeed(float speed);
    float GetAnimDuration(std::string_view animName) const;   // seconds

    // Nothing in the game calls this yet.
    float GetAnimPlaySpeed() const;

protected:
    void FindModel(const engine::Node& root);
    bool HasClip(std::string_view name) const;
    engine::Task<> PlayDeath();   // ends 0.1 s before the clip does
    void SetBool(engine::EventName parameter, bool value);
    void SetTrigger(engine::EventName parameter);

    engine::Ref<engine::Animator> _animator;
    engine::Ref<engine::Skeleton> _skeleton;

private:
    std::array<float, AnimationDefine::ESkillAnimDefine::All.size()> _attackLengths{};
};

}   // namespace game::battle
