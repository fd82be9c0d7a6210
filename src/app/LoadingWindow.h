#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/UIManager.h"

namespace game {

class LoadingView;

// Lies over everything until the city is ready.
class LoadingPresenter final : public PresenterOf<LoadingView> {
public:
    void Open(engine::Callback<void()> onShown);
};

class LoadingView final : public ViewOf<LoadingPresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;
};

}   // namespace game
