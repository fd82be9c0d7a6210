#include "ui_common/tools/UiPlaces.h"

#include "engine/app/Screen.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRoot.h"

#include <algorithm>

namespace game::CommonTools {

engine::Vector2 ScreenPosToUIScreenPos(engine::Vector2 screenPos) {
    return engine::UiRoot::Get().FromGlobal({screenPos.x, float(engine::Screen::Height()) - screenPos.y});
}

engine::Vector2 GetGObjCenter(const engine::UiObject& object) {
    return object.ToRoot({object.Width() / 2, object.Height() / 2});
}

engine::Vector2 GetGObjCenterTop(const engine::UiObject& object) { return object.ToRoot({object.Width() / 2, 0}); }

void SetHeightAroundMiddle(engine::UiObject& object, float height) {
    const float middle = object.Y() + object.Height() / 2;
    object.SetHeight(height);
    object.SetY(middle - height / 2);
}

void FitPanelToText(engine::UiObject& panel, const engine::UiObject& page, const engine::UiObject& text, float least,
                    float most) {
    constexpr float roomAround = 260;   // for the title and the close button, which stand out
    const float highest = std::min(most, panel.Parent()->Height() - roomAround);
    const float needed = panel.Height() - page.Height() + text.Height();
    SetHeightAroundMiddle(panel, std::clamp(needed, least, highest));
}

engine::Vector3 GetWorldPos(engine::Vector2 screenPos) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    const engine::WorldRay ray = camera->Ray({screenPos.x, screenPos.y});
    const engine::Vector3 point = ray.Origin + ray.Direction * (-ray.Origin.z / ray.Direction.z);
    return {point.x, point.y, 0};
}

}   // namespace game::CommonTools
