#pragma once

#include "engine/math/Vector.h"
#include "engine/tween/NodeTweens.h"
#include "engine/tween/Tween.h"

namespace engine {

class UiObject;

// The properties of a UI object that tweens can change.
namespace UiProperties {
extern const Property Position;   // in units of the parent
extern const Property Scale;
extern const Property Rotation;
extern const Property Alpha;
}   // namespace UiProperties

Tween TweenPosition(UiObject& object, Vector2 to, float seconds);
Tween TweenPosition(UiObject& object, Axis axis, float to, float seconds);
Tween TweenScale(UiObject& object, float to, float seconds);
Tween TweenTurn(UiObject& object, float to, float seconds);   // degrees, clockwise
Tween TweenAlpha(UiObject& object, float to, float seconds);

}   // namespace engine
