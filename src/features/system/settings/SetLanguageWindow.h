#pragma once

#include "framework/language/Language.h"
#include "framework/ui/Window.h"

namespace game {

class SetLanguageView;

// Lets the player choose the language. A change loads the city again, so that all windows are built in it.
class SetLanguagePresenter final : public PresenterOf<SetLanguageView> {
public:
    void OnOpened() override;
    void OnSubmit(LanguageEnum language);
};

class SetLanguageView final : public ViewOf<SetLanguagePresenter> {
public:
    void SetUIConfig() override { SetConfig("SelectLangWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void Select(LanguageEnum language);

private:
    void UpdateListItem(LanguageEnum language, engine::UiComponent& row);

    LanguageEnum _selected = LanguageEnum::English;
};

}   // namespace game
