#pragma once

#include "battle/entity/anim/EntityAnimatorComponent.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"

namespace game::battle {

// Animates summons. Their models face left.
class SummonAnimatorComponent final : public EntityAnimatorComponent {
public:
    void SetIdle();
    int PlayAttackAnim(int count, std::string_view skillAnim, float speed) override;

    bool IsCanChangeDir = true;

    // Nothing in the game calls these yet.
    void SetWalk();
    void SetHit();
    void SetAttack(int count);   // plays the attack so many times in a row
    engine::Task<> SetDie() { return PlayDeath(); }
    void SetAnimatorDir(engine::Vector3 dir);

private:
    void SetWalking(bool isWalking);
    engine::Task<> RepeatAttack(int count);
};

}   // namespace game::battle
