#pragma once

#include "framework/ui/Window.h"

#include <string_view>

namespace game {

class PopUpView;

// A bubble that explains what the player has tapped.
class PopUpPresenter final : public PresenterOf<PopUpView> {
public:
    // The point is in units of the UI's root. The next tap beside the bubble closes it.
    void Open(engine::Vector2 point, const std::string& text);
};

class PopUpView final : public ViewOf<PopUpPresenter> {
public:
    void SetUIConfig() override { SetConfig("PopupWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float dt) override;
    void OnClosed() override { _bubble->SetVisible(false); }

    void RefreshView(engine::Vector2 point, std::string_view text);

private:
    engine::UiComponent* _bubble = nullptr;
};

}   // namespace game
