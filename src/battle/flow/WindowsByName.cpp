/*
 * Shows and hides windows through the UI manager by name, so callers need not include the
 * presenter classes.
 */
#include "battle/flow/WindowsByName.h"

#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

namespace game::battle {

void ShowWindowNamed(std::string_view name, engine::Args args) {
    ZaveDedi::UIMgr().ShowWindowWithName(name, std::move(args));
}

void HideWindowIfOpen(std::string_view name) {
    // HideWindow goes by class, so the window found supplies its dynamic type.
    if (const BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(name))
        ZaveDedi::UIMgr().HideWindow(typeid(*window));
}

}   // namespace game::battle
