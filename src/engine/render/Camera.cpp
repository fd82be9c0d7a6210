#include "engine/render/Camera.h"

#include "engine/app/Screen.h"
#include "engine/core/PerRun.h"

#include <cmath>
#include <numbers>
#include <vector>

namespace engine {
namespace {

PerRun<std::vector<Camera*>> shownCameras;

template <float Camera::*Value>
constexpr Property CameraProperty(std::string_view name) {
    return {name, 1, [](const void* camera, float* values) { values[0] = static_cast<const Camera*>(camera)->*Value; },
            [](void* camera, const float* values) { static_cast<Camera*>(camera)->*Value = values[0]; }};
}

}   // namespace

const Property Camera::SizeProperty = CameraProperty<&Camera::Size>("Size");
const Property Camera::FieldOfViewProperty = CameraProperty<&Camera::FieldOfView>("FieldOfView");

void Camera::OnEnabled() { shownCameras->push_back(this); }
void Camera::OnDisabled() { std::erase(*shownCameras, this); }

Camera* Camera::Main() {
    for (Camera* camera : *shownCameras)
        if (camera->IsMain) return camera;
    return nullptr;
}

const std::vector<Camera*>& Camera::Shown() { return *shownCameras; }

int Camera::PixelWidth() const { return Screen::Width(); }
int Camera::PixelHeight() const { return Screen::Height(); }

Vector2 Camera::ViewSize() const {
    const float height = float(PixelHeight()) / PixelsPerUnit(1, float(PixelHeight()));
    return {height * Aspect(), height};
}

float Camera::PixelsPerUnit(float depth, float height) const {
    if (IsOrthographic) return height / (2 * Size);
    constexpr float radians = std::numbers::pi_v<float> / 180;
    return height / (2 * std::tan(FieldOfView * radians / 2) * depth);
}

ScreenPoint Camera::WorldToScreen(Vector3 point) const {
    const Point seen = Object().WorldPlace().MapBack(point);
    const double scale = double(PixelsPerUnit(float(seen.z), float(PixelHeight())));
    return {float(PixelWidth() / 2.0 + seen.x * scale), float(PixelHeight() / 2.0 + seen.y * scale), float(seen.z)};
}

Vector3 Camera::ScreenToWorld(ScreenPoint point) const {
    const float scale = PixelsPerUnit(point.depth, float(PixelHeight()));
    return Object().ToWorld(
        {(point.x - float(PixelWidth()) / 2) / scale, (point.y - float(PixelHeight()) / 2) / scale, point.depth});
}

WorldRay Camera::Ray(ScreenPoint point) const {
    const Vector3 near = ScreenToWorld({point.x, point.y, IsOrthographic ? 0 : 0.01f});
    return {near, (ScreenToWorld({point.x, point.y, 1}) - near).Normalized()};
}

Tween TweenCameraSize(Camera& camera, float to, float seconds) {
    return TweenProperty(camera, Camera::SizeProperty, {to}, seconds);
}
Tween TweenFieldOfView(Camera& camera, float to, float seconds) {
    return TweenProperty(camera, Camera::FieldOfViewProperty, {to}, seconds);
}

}   // namespace engine
