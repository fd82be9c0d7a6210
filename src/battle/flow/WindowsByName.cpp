#include "battle/flow/WindowsByName.h"

#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

namespace game::battle {

void ShowWindowIfKnown(std::string_view name, engine::Args args) {
    if (UIManager::HasWindow(name)) ZaveDedi::UIMgr().ShowWindowWithName(name, std::move(args));
}

void HideWindowIfOpen(std::string_view name) {
    if (!UIManager::HasWindow(name)) return;
    if (const BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(name))
        ZaveDedi::UIMgr().HideWindow(typeid(*window));
}

}   // namespace game::battle
