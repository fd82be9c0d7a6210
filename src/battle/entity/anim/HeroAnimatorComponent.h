#pragma once

#include "battle/entity/anim/EntityAnimatorComponent.h"
#include "engine/core/task/Task.h"

namespace game {
struct HeroFightCfg;
}

namespace game::battle {

// Animates heroes and captains. They turn by mirroring their whole object.
class HeroAnimatorComponent final : public EntityAnimatorComponent {
public:
    void OnUpdate() override;
    void OnUpdate60FPS() override;

    void SetIdle();
    void SetPose();   // asleep
    void SetStop();   // ends a held attack
    void SetHit();

    // Both end when their clip is over, in real time.
    engine::Task<> SetDie();

    void UpdateAnimatorDir(int dir);   // -1 faces left, 1 right
    void UpdateAnimatorDir();          // as his camp faces at first

    // Gives him the size that the row names for this star, times otherRate. He keeps facing the same way.
    void SetModelScale(const HeroFightCfg& fight, int star, float otherRate);

    bool IsCanChangeDir = true;
    float IdleTime = 0;   // seconds

    // Nothing in the game calls these yet.
    void SetWalk();
    engine::Task<> SetRelive();
    float ScaleX() const;   // of the skeleton, which turning doesn't change

private:
    void SetPosture(bool isWalking, bool isPosing);
    void Face(int dir);

    bool _isIdle = true;
};

}   // namespace game::battle
