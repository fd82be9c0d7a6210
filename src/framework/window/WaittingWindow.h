#pragma once

#include "framework/ui/UIManager.h"

namespace game {

// Lies over everything while the player waits for the server, and catches his taps.
class WaittingPresenter final : public BasePersenter {};

class WaittingView final : public BaseView {
public:
    void SetUIConfig() override;
    engine::Task<> DoCloseAnimation() override;
};

}   // namespace game
