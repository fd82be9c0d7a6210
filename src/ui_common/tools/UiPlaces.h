#pragma once

#include "engine/math/Vector.h"

namespace engine {
class UiObject;
}

// Places on the screen. The UI's root is 1080 units wide, with y down from the top; the screen's pixels and the world
// have y up.
namespace game::CommonTools {

engine::Vector2 ScreenPosToUIScreenPos(engine::Vector2 screenPos);
engine::Vector2 WorldPosToUIScreenPos(engine::Vector3 worldPos);
engine::Vector3 GetWorldPos(engine::Vector2 screenPos);   // on the plane z = 0
engine::Vector3 UI2WorldPos(engine::Vector2 uiPos);       // the same for a point of the UI's root

// Above the middle of an object, where hands and markers point at it.
engine::Vector2 GetGObjCenterTop(const engine::UiObject& object);

// Grows or shrinks upwards as much as downwards.
void SetHeightAroundMiddle(engine::UiObject& object, float height);

}   // namespace game::CommonTools
