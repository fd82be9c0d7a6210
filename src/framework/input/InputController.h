#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"

namespace game {

// The payloads of the events of EventConfig::SimGameInput. Positions are in world space with z = 0.
struct ScaleEvent {
    float Dis;   // two fingers: a tenth of the pixels that they parted; the wheel: ten for a notch
};
struct MoveEvent {
    engine::Vector3 OldWPos, NewWPos;
};
struct DownEvent {
    engine::Vector3 WPos;
};
enum class MouseUpType { OnNone, OnDownUp, OnMoveUp, OnLongUp };
struct UpEvent {
    engine::Vector3 Pos;
    MouseUpType State;
};
struct MoveUpInertance {
    engine::Vector3 Offset;
};

// Turns touches into gestures, which it sends as events: press, release, long press, drag and the glide after it,
// scaling. It also works while the game is paused. Its owner updates it once a frame.
class InputController {
public:
    explicit InputController(engine::Camera& mainCamera) : _mainCamera(mainCamera) {}

    void Update();

private:
    // The order is that of MouseUpType.
    enum class InputType { None, MouseDown, MouseMove, LongPress, TwoScale };

    bool TwoFinger();
    void OneFinger(float dt);
    void TouchDownCheck();
    void TouchUpCheck(float dt);
    void LongPressCheck();
    void TouchMoveCheck(float dt);
    void Glide(float dt);
    void TouchScaleCheck();
    engine::Vector3 GetWorldPos(engine::Vector2 screenPos) const;

    engine::Ref<engine::Camera> _mainCamera;
    InputType _inputType = InputType::None;
    float _twoFingerLastDistance = -1;            // pixels; −1: none
    engine::Vector2 _mousePrePos, _mouseCurPos;   // pixels, of the last frame and this one
    float _curTime = 0;                           // seconds of the present press
    engine::Vector3 _moveSpeed;                   // of the world, a second
};

}   // namespace game
