#include "ui_common/tools/UiPlaces.h"

#include "engine/app/Screen.h"
#include "engine/ui/UiRoot.h"

namespace game::CommonTools {

engine::Vector2 ScreenPosToUIScreenPos(engine::Vector2 screenPos) {
    return engine::UiRoot::Get().FromGlobal({screenPos.x, float(engine::Screen::Height()) - screenPos.y});
}

engine::Vector2 GetGObjCenterTop(const engine::UiObject& object) { return object.ToRoot({object.Width() / 2, 0}); }

void SetHeightAroundMiddle(engine::UiObject& object, float height) {
    const float middle = object.Y() + object.Height() / 2;
    object.SetHeight(height);
    object.SetY(middle - height / 2);
}

}   // namespace game::CommonTools
