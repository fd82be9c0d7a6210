#include "ui_common/tools/UiPlaces.h"

#include "engine/app/Screen.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRoot.h"
#include "framework/ZaveDedi.h"
#include "framework/scene/SceneManager.h"

namespace game::CommonTools {

namespace {

const engine::Camera* SceneCamera() {
    const BaseScene* scene = ZaveDedi::SceneMgr().CurScene();
    engine::Camera* camera = scene ? scene->MainCamera() : nullptr;
    return camera ? camera : engine::Camera::Main();
}

}   // namespace

engine::Vector2 ScreenPosToUIScreenPos(engine::Vector2 screenPos) {
    return engine::UiRoot::Get().FromGlobal({screenPos.x, float(engine::Screen::Height()) - screenPos.y});
}

engine::Vector2 WorldPosToUIScreenPos(engine::Vector3 worldPos) {
    const engine::Camera* camera = SceneCamera();
    if (!camera) return {};
    const engine::ScreenPoint point = camera->WorldToScreen(worldPos);
    return ScreenPosToUIScreenPos({point.x, point.y});
}

engine::Vector3 GetWorldPos(engine::Vector2 screenPos) {
    const engine::Camera* camera = SceneCamera();
    if (!camera) return {};
    const engine::WorldRay ray = camera->Ray({screenPos.x, screenPos.y});
    const engine::Vector3 point = ray.Origin + ray.Direction * (-ray.Origin.z / ray.Direction.z);
    return {point.x, point.y, 0};
}

engine::Vector3 UI2WorldPos(engine::Vector2 uiPos) {
    const engine::Vector2 pixel = engine::UiRoot::Get().ToGlobal(uiPos);
    return GetWorldPos({pixel.x, float(engine::Screen::Height()) - pixel.y});
}

engine::Vector2 GetGObjCenterTop(const engine::UiObject& object) { return object.ToRoot({object.Width() / 2, 0}); }

void SetHeightAroundMiddle(engine::UiObject& object, float height) {
    const float middle = object.Y() + object.Height() / 2;
    object.SetHeight(height);
    object.SetY(middle - height / 2);
}

}   // namespace game::CommonTools
