#include "ui_common/city/BackToMainView.h"

#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/MainTagWindow.h"

#include <algorithm>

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
    std::vector<BasePersenter*> open = windows.GetOpenWindows();
    for (auto window = open.rbegin(); window != open.rend(); ++window) {
        const std::string name = engine::NameOf(typeid(**window));
        if (std::ranges::find(mainMenu, name) == std::end(mainMenu)) windows.HideWindow(typeid(**window));
    }
}

}   // namespace game::PopUpTools
