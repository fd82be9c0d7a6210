#pragma once

#include "engine/core/Callback.h"
#include "engine/math/Vector.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

namespace game::battle {

// Throws its object in an arc from one point to another.
class ParabolaLine : public engine::Component {
public:
    float ParabolicSpeed = 5;   // units a second along the straight path
    float MaxFlyTime = 3;       // seconds

    // The callback runs once, on landing.
    void StartThrow(engine::Vector3 startPos, engine::Vector3 targetPos, engine::Callback<void()> callback);

    void OnFrame() override;
    void OnDisabled() override;

private:
    bool Move();   // returns true on landing

    engine::Vector3 _startPos, _targetPos;
    float _dis = 0, _lastDis = 0, _offset = 0, _deltaTime = 0;
    bool _isFlying = false;
    engine::Callback<void()> _completeAction;
};
AUTHORED(ParabolaLine, ParabolicSpeed, MaxFlyTime)

}   // namespace game::battle
