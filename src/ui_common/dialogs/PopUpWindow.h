#pragma once

#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <string_view>

namespace game {

// A bubble that explains what the player has tapped. Arguments: the engine::Vector2 it points at, in units of the UI's
// root, and the text. The next tap beside it closes it.
class PopUpPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
};

class PopUpView final : public BaseView {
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
