#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Vector.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace game::battle {

class BaseEffectNode;

// Loot that lands with a hop, waits until its group is picked up, recoils, and flies to a target. No battle drops any
// yet.
class DropItem : public engine::Component {
public:
    // With isXgame the group is picked up only near the world's origin. A final boss's drop doesn't hop: call
    // DoFinalBossRandomDropAnim.
    void Init(int id, bool isXgame, engine::Vector3 position, int groupId, bool isFinalBossDrop = false);
    void DoFinalBossRandomDropAnim(float part1Time, float part2Time);
    void FlyToTarget(engine::Vector3 targetPos);
    void OnRelease();

    void OnCreated() override;
    void OnPhysics() override;
    void OnFrame() override;

    bool IsGroupMain = false;   // it detects the pick-up for its group
    bool FlyToPlayer = true;    // false: it flies off at once, at the speed of a wave's end
    engine::Ref<engine::Node> TransEffects;
    engine::Curve bossAnimationCurve1, bossAnimationCurve2;   // the easing of the way up, and down

private:
    void ShowBoxEffect();

    int _groupId = 0;
    int _checkCount = 0;
    bool _isXgame = false, _isCanPick = false, _isTouched = false;
    float _backTimer = 0;
    engine::Vector3 _target;
    engine::Tween _landing;
    engine::Ref<BaseEffectNode> _effectNode;
};
AUTHORED(DropItem, TransEffects, bossAnimationCurve1, bossAnimationCurve2)

}   // namespace game::battle
