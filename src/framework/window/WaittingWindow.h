#pragma once

#include "framework/ui/UIManager.h"

namespace game {

class WaittingView;

// Covers everything and blocks taps while the player waits for the server.
class WaittingPresenter final : public PresenterOf<WaittingView> {};

class WaittingView final : public ViewOf<WaittingPresenter> {
public:
    void SetUIConfig() override;
    engine::Task<> DoCloseAnimation() override;
};

}   // namespace game
