#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

namespace game::battle {

class XSurrenderView;

// Asks whether the player really wants to give up.
class XSurrenderPresenter final : public PresenterOf<XSurrenderView> {
public:
    void Open(engine::Callback<void()> onConfirm) { _onConfirm = std::move(onConfirm); }
    void OnUpdate(float dt) override;
    void Confirm();

private:
    engine::Callback<void()> _onConfirm;
};

class XSurrenderView final : public ViewOf<XSurrenderPresenter> {
public:
    // Above the banners and cut-ins, which keep coming while it is open.
    void SetUIConfig() override { SetConfig("X_SurrenderWin", UILayer::TagWin, CacheTime::Once); }
    void OnCreated() override;
};

}   // namespace game::battle
