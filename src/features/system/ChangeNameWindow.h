#pragma once

#include "framework/ui/Window.h"

#include <string>

namespace game {

class ChangeNameView;

// Changes the player's name. The first change is free, later ones cost diamonds.
class ChangeNamePresenter final : public PresenterOf<ChangeNameView> {
public:
    void OnOpened() override;
    void OnSubmitClick(const std::string& name);
};

class ChangeNameView final : public ViewOf<ChangeNamePresenter> {
public:
    void SetUIConfig() override { SetConfig("ChangeNameWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetView(int cost, bool canAfford);

private:
    void NameInputChanged();
};

}   // namespace game
