#include "ui_common/tools/SceneTools.h"

#include "engine/math/Rotation.h"
#include "engine/render/Camera.h"
#include "engine/render/WorldView.h"
#include "engine/scene/SceneLoad.h"
#include "framework/define/CommonConfig.h"

#include <algorithm>

namespace game::CommonTools {

using engine::Node;
using engine::Vector3;

bool IsSBEditorScene() { return engine::ActiveScene() == "SandBox"; }

int GetCurScene() {
    const std::string& name = engine::ActiveScene();
    if (name == CommonConfig::SceneConfig::SimSceneName) return 1;
    return name == CommonConfig::SceneConfig::CombatSceneName ? 2 : 0;
}

Node* FindChild(const Node& parent, std::string_view path) {
    if (Node* direct = parent.Child(path)) return direct;
    for (const Node& child : parent.Children())
        if (Node* found = FindChild(child, path)) return found;
    return nullptr;
}

engine::ImagePtr CaptureCamera(const engine::Camera* camera, const engine::PixelRect& rectangle) {
    if (!camera || rectangle.IsEmpty()) return nullptr;
    engine::Canvas canvas(rectangle.Width(), rectangle.Height());
    canvas.Begin(camera->Background);
    canvas.Move(float(-rectangle.Left), float(-rectangle.Top));
    DrawWorld(canvas, *camera, float(camera->PixelWidth()), float(camera->PixelHeight()));
    canvas.Finish();
    return MakeImage(canvas.Result());
}

PositionBox GetTransList_CenterForPosition(std::span<const Node* const> objects) {
    if (objects.empty()) return {};
    Vector3 low = objects.front()->Position(), high = low;
    for (const Node* object : objects) {
        const Vector3 at = object->Position();
        low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
    }
    return {(low + high) / 2, high.x - low.x, high.y - low.y};
}

Vector3 RotateVector(Vector3 direction, float degrees, Vector3 axis) {
    return engine::Rotation::AboutAxis(axis, degrees).Turn(direction);
}

std::vector<Vector3> GenerateRandomPositions(Vector3 center, float radius, int count) {
    std::vector<Vector3> points;
    for (int i = 0; i < count; ++i)
        points.push_back(center + engine::DirectionOf(360 * float(i) / float(count)).WithZ() * radius);
    return points;
}

}   // namespace game::CommonTools
