#include "engine/ui/UiTweens.h"

#include "engine/ui/UiObject.h"

namespace engine {
namespace {

template <float (UiObject::*GetX)() const, float (UiObject::*GetY)() const, void (UiObject::*Set)(float, float)>
constexpr Property PairProperty(std::string_view name) {
    return {name, 2,
            [](const void* object, float* values) {
                const auto& from = *static_cast<const UiObject*>(object);
                values[0] = (from.*GetX)(), values[1] = (from.*GetY)();
            },
            [](void* object, const float* values) { (static_cast<UiObject*>(object)->*Set)(values[0], values[1]); }};
}

template <float (UiObject::*Get)() const, void (UiObject::*Set)(float)>
constexpr Property NumberProperty(std::string_view name) {
    return {name, 1,
            [](const void* object, float* values) { values[0] = (static_cast<const UiObject*>(object)->*Get)(); },
            [](void* object, const float* values) { (static_cast<UiObject*>(object)->*Set)(values[0]); }};
}

uint8_t Only(Axis axis) { return uint8_t(1 << int(axis)); }

}   // namespace

const Property UiProperties::Position = PairProperty<&UiObject::X, &UiObject::Y, &UiObject::SetPosition>("Position");
const Property UiProperties::Scale = PairProperty<&UiObject::ScaleX, &UiObject::ScaleY, &UiObject::SetScale>("Scale");
const Property UiProperties::Rotation = NumberProperty<&UiObject::Rotation, &UiObject::SetRotation>("Rotation");
const Property UiProperties::Alpha = NumberProperty<&UiObject::Alpha, &UiObject::SetAlpha>("Alpha");

Tween TweenPosition(UiObject& object, Vector2 to, float seconds) {
    return TweenProperty(object, UiProperties::Position, {to.x, to.y}, seconds);
}
Tween TweenPosition(UiObject& object, Axis axis, float to, float seconds) {
    return TweenProperty(object, UiProperties::Position, {to, to}, seconds, Only(axis));
}
Tween TweenScale(UiObject& object, float to, float seconds) {
    return TweenProperty(object, UiProperties::Scale, {to, to}, seconds);
}
Tween TweenTurn(UiObject& object, float to, float seconds) {
    return TweenProperty(object, UiProperties::Rotation, {to}, seconds);
}
Tween TweenAlpha(UiObject& object, float to, float seconds) {
    return TweenProperty(object, UiProperties::Alpha, {to}, seconds);
}

}   // namespace engine
