#pragma once

#include "framework/ui/UIManager.h"

#include <functional>

namespace game {

// Lies over everything until the city is ready. Argument: a std::function<void()> to call when it is there.
class LoadingPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
};

class LoadingView final : public BaseView {
public:
    void SetUIConfig() override;
    void OnCreated() override;
};

}   // namespace game
