#include "framework/tool/ZkUtility.h"

#include "engine/math/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace game {
namespace {

void ForLeaves(engine::Node* node, const auto& visit) {
    if (!node) return;
    if (node->ChildCount() == 0) return visit(*node);
    for (engine::Node& child : node->Children()) ForLeaves(&child, visit);
}

// Left of 0 or right of the size.
float RandomOutside(float distance, int size) {
    const float place = engine::SharedRandom().Range(-distance, distance);
    return place > 0 ? place + float(size) : place;
}

}   // namespace

void ZkUtility::SetObjectLayer(engine::Node* obj, std::string_view layerName) {
    const int layer = engine::Scene::LayerIndex(layerName);
    ForLeaves(obj, [&](engine::Node& leaf) { leaf.SetLayer(layer); });
}

void ZkUtility::SetSpriteLayer(engine::Node* obj, std::string_view layerName, int sortOrder) {
    ForLeaves(obj, [&](engine::Node& leaf) {
        auto* sprite = leaf.Get<engine::SpriteRenderer>();
        if (!sprite) return;
        sprite->Layer = layerName;
        sprite->SortingOrder = sortOrder;
    });
}

engine::Vector3 ZkUtility::RandomPointInRectangle(float width, float height) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    const float x = RandomOutside(width, camera->PixelWidth()), y = RandomOutside(height, camera->PixelHeight());
    return camera->ScreenToWorld({x, y}).Plane().WithZ();
}

engine::Vector3 ZkUtility::RandomPointInCircle(engine::Vector3 origin, float radius) {
    return origin + engine::SharedRandom().Direction().WithZ() * radius;
}

}   // namespace game
