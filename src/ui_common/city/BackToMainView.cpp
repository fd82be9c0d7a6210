#include "ui_common/city/BackToMainView.h"

#include "engine/core/collection/Reversed.h"
#include "engine/core/value/TypeName.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/MainTagWindow.h"

#include <algorithm>
#include <typeinfo>

namespace game::PopUpTools {

namespace {

// The windows that stay open when everything else is closed.
constexpr std::string_view mainMenu[] = {"CityPresenter",         "GMPresenter",      "RewardAnimPresenter",
                                         "TipHudPresenter",       "MainTagPresenter", "MainLevelPresenter",
                                         "TreasureChestPresenter"};

}   // namespace

void BackToMainView() {
    UIManager& windows = ZaveDedi::UIMgr();
    if (auto* bar = windows.GetWindow<MainTagPresenter>()) bar->BottomTagChange(EMainBtnTag::Combat, true);
    for (const BasePersenter* window : engine::Reversed(windows.GetOpenWindows())) {
        const std::type_info& type = typeid(*window);
        if (std::ranges::find(mainMenu, engine::NameOf(type)) == std::end(mainMenu)) windows.HideWindow(type);
    }
}

}   // namespace game::PopUpTools
