#pragma once

#include "engine/draw/Canvas.h"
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

// From where the world is seen. Its object is moved and turned like any other; it looks along the z axis.
class Camera : public Component {
public:
    bool IsMain = true;
    bool IsOrthographic = true;
    float Size = 5;           // half of the visible height, when orthographic
    float FieldOfView = 60;   // degrees from top to bottom, otherwise
    Color Background = kBlack;
    bool PostEffects = false;   // kept, without a look of its own

    // The one that is shown and marked as main, or none.
    static Camera* Main();

    int PixelWidth() const;
    int PixelHeight() const;
    float Aspect() const { return float(PixelWidth()) / float(PixelHeight()); }
    Vector2 ViewSize() const;   // the visible part of the world; in perspective, at distance 1
    Vector3 Forward() const { return Object().Forward(); }

    ScreenPoint WorldToScreen(Vector3 point) const;
    Vector3 ScreenToWorld(ScreenPoint point) const;
    WorldRay Ray(ScreenPoint point) const;

    // How an object lies on a picture of the view, y down; none when it is behind the camera.
    struct Placed {
        Matrix Place;
        float Depth = 0;
    };
    std::optional<Placed> Find(const Affine& place, float width, float height) const;

    // What it sees as a picture; `area` in pixels, y down. None in headless runs.
    ImagePtr Capture(const PixelRect& area) const;

    void OnEnabled() override;
    void OnDisabled() override;

    static const Property SizeProperty, FieldOfViewProperty;

private:
    float PixelsPerUnit(float depth, float height) const;
};
AUTHORED(Camera, IsMain, IsOrthographic, Size, FieldOfView, Background, PostEffects)

Tween TweenCameraSize(Camera& camera, float to, float seconds);
Tween TweenFieldOfView(Camera& camera, float to, float seconds);

}   // namespace engine
