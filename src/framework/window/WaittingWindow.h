#pragma once

#include "framework/ui/UIManager.h"

namespace game {

class WaittingView;

// Lies over everything while the player waits for the server, and catches his taps.
class WaittingPresenter final : public PresenterOf<WaittingView> {};

class WaittingView final : public ViewOf<WaittingPresenter> {
public:
    void SetUIConfig() override;
    engine::Task<> DoCloseAnimation() override;
};

}   // namespace game
