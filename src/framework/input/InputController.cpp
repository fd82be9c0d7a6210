#include "framework/input/InputController.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"

#include <cmath>

namespace game {

using engine::Input;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float stillWidth = 3;   // pixels that a resting finger may move in a frame

template <class Record>
void Send(engine::EventId<Record> event, const Record& record) {
    ZaveDedi::EventMgr().Send(event, record);
}

}   // namespace

void InputController::Update() {
    if (TwoFinger())
        _inputType = InputType::TwoScale;
    else
        OneFinger(engine::Clock::UnscaledDt());
}

bool InputController::TwoFinger() {
    const auto touches = Input::Touches();
    const float lastDistance = std::exchange(_twoFingerLastDistance, -1);
    if (touches.size() < 2) return false;
    ZaveDedi::EventMgr().Send(EventConfig::MultFingers);
    if (touches.size() > 2) return true;

    _twoFingerLastDistance = lastDistance;
    const auto hasMoved = [](const engine::Touch& touch) { return touch.Phase == engine::TouchPhase::Moved; };
    if (!hasMoved(touches[0]) && !hasMoved(touches[1])) return true;
    _twoFingerLastDistance = Distance(touches[0].Position, touches[1].Position);
    const float parted = lastDistance < 0 ? 0 : _twoFingerLastDistance - lastDistance;
    if (parted != 0) Send(EventConfig::ScaleEvent, ScaleEvent{float(double(parted) * 0.1)});
    return true;
}

void InputController::OneFinger(float dt) {
    TouchDownCheck();
    TouchUpCheck(dt);
    if (_inputType != InputType::None && _inputType != InputType::TwoScale) {
        _curTime += dt;
        _mouseCurPos = Input::PointerPosition();
        LongPressCheck();
        TouchMoveCheck(dt);
        _mousePrePos = _mouseCurPos;
    }
    Glide(dt);
    TouchScaleCheck();
}

void InputController::TouchDownCheck() {
    if (!Input::PointerWentDown()) return;
    _inputType = InputType::MouseDown;
    _moveSpeed = {};
    _mousePrePos = Input::PointerPosition();
    Send(EventConfig::DownEvent, DownEvent{GetWorldPos(_mousePrePos)});
}

void InputController::TouchUpCheck(float dt) {
    if (!Input::PointerWentUp()) return;
    MouseUpType kind = _inputType == InputType::TwoScale ? MouseUpType::OnNone : MouseUpType(_inputType);
    if (_curTime <= dt) kind = MouseUpType::OnDownUp;
    _curTime = 0;
    _inputType = InputType::None;
    _mousePrePos = _mouseCurPos;
    Send(EventConfig::UpEvent, UpEvent{GetWorldPos(Input::PointerPosition()), kind});
}

// Again each frame, for as long as the finger rests.
void InputController::LongPressCheck() {
    if (_inputType == InputType::MouseMove || _curTime < CommonConfig::LongPressTime) return;
    if (Distance(_mouseCurPos, _mousePrePos) > stillWidth) return;
    _inputType = InputType::LongPress;
    Send(EventConfig::LongPressEvent, DownEvent{GetWorldPos(_mousePrePos)});
}

void InputController::TouchMoveCheck(float dt) {
    if (Distance(_mouseCurPos, _mousePrePos) <= stillWidth) return;
    _inputType = InputType::MouseMove;
    const Vector3 from = GetWorldPos(_mousePrePos), to = GetWorldPos(_mouseCurPos);
    Send(EventConfig::MoveEvent, MoveEvent{from, to});
    if (dt > 0) _moveSpeed = (to - from) / dt;
}

void InputController::Glide(float dt) {
    constexpr float slowing = 0.1f;   // of the speed is left after a second
    constexpr float slowest = 1;
    if (!Input::IsPointerHeld()) _moveSpeed = _moveSpeed * std::pow(slowing, dt);
    if (_inputType != InputType::None) return;
    if (_moveSpeed.Length() < slowest)
        _moveSpeed = {};
    else
        Send(EventConfig::MoveUpInertance, MoveUpInertance{_moveSpeed * -dt});
}

void InputController::TouchScaleCheck() {
    constexpr float perNotch = 10;
    const float notches = Input::Wheel();
    if (notches != 0) Send(EventConfig::ScaleEvent, ScaleEvent{notches * perNotch});
}

Vector3 InputController::GetWorldPos(Vector2 screenPos) const {
    if (!_mainCamera) return {};
    Vector3 point = _mainCamera->ScreenToWorld({screenPos.x, screenPos.y});
    point.z = 0;
    return point;
}

}   // namespace game
