#pragma once

#include "engine/draw/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/tween/Tween.h"

namespace engine {

// Points of the screen, in pixels from the lower left corner.
struct ScreenPoint {
    float x = 0, y = 0;
    float depth = 0;   // distance from the camera along its forward direction
};

struct WorldRay {
    Vector3 Origin, Direction;
};

// Shows the world from the position of its object. It looks along the object's z axis.
class Camera : public Component {
public:
    bool IsMain = true;
    bool IsOrthographic = true;
    float Size = 5;           // half of the visible height, when orthographic
    float FieldOfView = 60;   // degrees from top to bottom, otherwise
    Color Background = Black;
    // All shown cameras draw, the smallest Depth first. Each fills the screen with its background, which may be clear.
    int Depth = 0;
    // If set, it draws only this object and its descendants, which no other camera then draws. Null: everything else.
    Ref<Node> Sees;
    bool PostEffects = false;   // stored only

    // The one that is shown and marked as main, or null.
    static Camera* Main();
    static const std::vector<Camera*>& Shown();   // in the order in which they were shown

    int PixelWidth() const;
    int PixelHeight() const;
    float Aspect() const { return float(PixelWidth()) / float(PixelHeight()); }
    Vector2 ViewSize() const;   // the visible part of the world; in perspective, at distance 1
    Vector3 Forward() const { return Object().Forward(); }

    ScreenPoint WorldToScreen(Vector3 point) const;
    Vector3 ScreenToWorld(ScreenPoint point) const;
    WorldRay Ray(ScreenPoint point) const;

    // How many pixels of a picture `height` pixels high one unit covers, at that distance from the camera.
    float PixelsPerUnit(float depth, float height) const;

    void OnEnabled() override;
    void OnDisabled() override;

    static const Property SizeProperty, FieldOfViewProperty;
};
AUTHORED(Camera, IsMain, IsOrthographic, Size, FieldOfView, Background, Depth, Sees, PostEffects)

Tween TweenCameraSize(Camera& camera, float to, float seconds);
Tween TweenFieldOfView(Camera& camera, float to, float seconds);

}   // namespace engine
