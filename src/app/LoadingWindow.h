#pragma once

#include "framework/ui/UIManager.h"

#include <functional>

namespace game {

class LoadingView;

// Lies over everything until the city is ready.
class LoadingPresenter final : public PresenterOf<LoadingView> {
public:
    void Open(std::function<void()> onShown);
};

class LoadingView final : public ViewOf<LoadingPresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;
};

}   // namespace game
