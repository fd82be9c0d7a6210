#include "features/system/settings/SetLanguageWindow.h"

#include "battle/core/BattleHooks.h"
#include "data/player/SettingManager.h"
#include "framework/language/LanguageManager.h"
#include "framework/ui/WindowKit.h"

namespace game {

void SetLanguagePresenter::OnOpened() { View().Select(SettingManager::Ins().GetLanguageType()); }

void SetLanguagePresenter::OnSubmit(LanguageEnum language) {
    // Features can't include the main scene, so it is loaded through this hook.
    if (SettingManager::Ins().SetLanguageType(language)) battle::BattleHooks::Ins().BackToCity({});
}

void SetLanguageView::OnCreated() {
    CloseOnLateClick("ActMain/btn_close");
    OnLateClick("ActMain/btn_submit", [this] { Presenter().OnSubmit(_selected); });
    Part<engine::List>("ActMain/list").SetRow([this](int index, engine::UiObject& row) {
        UpdateListItem(LanguageEnum(index), dynamic_cast<engine::UiComponent&>(row));
    });
}

void SetLanguageView::Select(LanguageEnum language) {
    _selected = language;
    Part<engine::List>("ActMain/list").SetCount(int(std::size(SettingManager::Ids)));
}

void SetLanguageView::UpdateListItem(LanguageEnum language, engine::UiComponent& row) {
    row.Get("title_lang").SetTitle(LanguageManager::Ins().GetString(SettingManager::Ids[size_t(language)], language));
    auto& button = row.Get<engine::UiComponent>("btn_choose");
    button.GetController("status").SetIndex(language == _selected);
    OnLateClick(button, [this, language] { Select(language); });
}

}   // namespace game
