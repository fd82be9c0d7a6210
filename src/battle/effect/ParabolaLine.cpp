#include "battle/effect/ParabolaLine.h"

#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/scene/Node.h"

#include <utility>

namespace game::battle {

using engine::Vector3;

void ParabolaLine::StartThrow(Vector3 startPos, Vector3 targetPos, engine::Callback<void()> callback) {
    _startPos = startPos;
    _targetPos = targetPos;
    _offset = engine::Clock::TimeScale() * 0.1f;
    _lastDis = 9999;
    _dis = Distance(startPos, targetPos);
    _completeAction = std::move(callback);
    _deltaTime = 0;
    _isFlying = true;
    Object().SetPosition(startPos);
}

void ParabolaLine::OnFrame() {
    if (!_isFlying) return;
    const bool isOverdue = _deltaTime > MaxFlyTime;
    const bool hasLanded = Move();
    if (!isOverdue && !hasLanded) return;
    _isFlying = false;
    if (const auto callback = std::exchange(_completeAction, nullptr)) callback();
}

// A pooled object must not finish an old throw in its next use.
void ParabolaLine::OnDisabled() {
    _isFlying = false;
    _completeAction = nullptr;
}

bool ParabolaLine::Move() {
    const float speed = std::abs(ParabolicSpeed);
    const float t = _deltaTime += engine::Clock::Dt();
    const float height = 3 * _dis * t * (_dis / speed - t);
    const Vector3 position = _startPos + (_targetPos - _startPos).Normalized() * (speed * t) + Vector3{0, height, 0};
    Object().SetPosition(position);

    const float left = PlaneDistance(position, _targetPos);
    // A long frame can step over the target, and the object would dive on until its time is up.
    if (left < _offset || left > _lastDis || speed * t >= _dis) return true;
    if (left < 0.2f * _dis) _lastDis = left;
    return false;
}

}   // namespace game::battle
