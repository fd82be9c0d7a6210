#pragma once

#include "battle/entity/anim/EntityAnimatorComponent.h"
#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"
#include "engine/tween/Tween.h"

namespace game::battle {

// Animates monsters. They turn by mirroring their skeleton, so that their bars stay as they are.
class MonsterAnimatorComponent final : public EntityAnimatorComponent {
public:
    void OnInit() override;
    void OnRelease() override;

    void SetIdle();
    void SetWalk();
    void SetRush();
    void SetSnake(bool isSnake);
    void SetHit();
    void PlayJumpAnim();
    int GetJumpAnimLength() const { return _jumpMs; }
    int PlayAttackAnim(int count, std::string_view skillAnim, float speed) override;
    void ResetAttackTrigger();

    // Both wait on game time, and are cancelled with the battle's Animation token.
    engine::Task<> SetDie();
    engine::Task<> PlayBornAnim();   // over at once for a model without the clip

    void SetAnimatorDir(engine::Vector3 targetPoint);

    // Shrinks the model to nothing, and grows it again. While one of them runs, a call does nothing.
    bool AnimIsPlaying() const { return _changeSmallTweener || _changeLargeTweener; }
    void AnimDisappear(engine::Callback<void()> onComplete);
    void AnimAppear(engine::Callback<void()> onComplete);

private:
    void SetWalking(bool isWalking);
    engine::Node& Model() const;

    engine::Ref<engine::Node> _flyingFishParent;
    engine::Tween _changeSmallTweener, _changeLargeTweener;
    int _jumpMs = 0;
    bool _hasHitClip = false, _hasAttackClip = false;
    bool _isDying = false;
};

}   // namespace game::battle
