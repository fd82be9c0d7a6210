#pragma once

#include "engine/math/Vector.h"

#include <limits>

namespace engine {
class UiObject;
}

// Places on the screen. The UI's root is 1080 units wide, with y down from the top; the screen's pixels and the world
// have y up: UiRoot::ToWorld and FromWorld lead there and back.
namespace game::CommonTools {

engine::Vector2 ScreenPosToUIScreenPos(engine::Vector2 screenPos);

engine::Vector2 GetGObjCenter(const engine::UiObject& object);
// Above the middle of an object, where hands and markers point at it.
engine::Vector2 GetGObjCenterTop(const engine::UiObject& object);

// Grows or shrinks upwards as much as downwards.
void SetHeightAroundMiddle(engine::UiObject& object, float height);

// Makes a panel so high that the text on its scrolling page fits, but no lower than `least` and no higher than
// `most` or the screen.
void FitPanelToText(engine::UiObject& panel, const engine::UiObject& page, const engine::UiObject& text, float least,
                    float most = std::numeric_limits<float>::max());

// Nothing in the game calls these yet.

// The point of the plane z = 0 that the main camera shows at a pixel of the screen.
engine::Vector3 GetWorldPos(engine::Vector2 screenPos);

}   // namespace game::CommonTools
