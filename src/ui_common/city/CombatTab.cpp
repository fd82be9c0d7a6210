/*
 * Opens the windows of the tab one after the other by name, and closes those that exist.
 */
#include "ui_common/city/CombatTab.h"

#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

namespace game::CombatTab {
namespace {

// From the bottom to the top.
constexpr std::string_view windows[] = {"MainLevel", "TreasureChest", "MainTag", "City", "TipHud", "RewardAnim"};

}   // namespace

void Show(engine::Args args) {
    for (const std::string_view window : windows)
        ZaveDedi::UIMgr().ShowWindowWithName(window, window == windows[0] ? args : engine::Args());
}

// A window that isn't there is skipped, so this also works when the tab is half open or closed.
void Hide() {
    for (const std::string_view name : windows)
        if (BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(name)) window->Close();
}

}   // namespace game::CombatTab
