#pragma once

#include "framework/ui/UIManager.h"

#include <functional>

namespace game {

// The curtain between two scenes. It closes when the window opens; whoever has loaded the next scene opens it again,
// and the window goes with it.
class SwitchScenePresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OpenTween();
};

// Arguments: functions to call once the curtain is closed, and once it is open.
class SwitchSceneView final : public BaseView {
public:
    void SetUIConfig() override;
    void OnCreated() override;
    void OnOpened(const engine::Args& args) override;

    void CloseTween();
    void OpenTween();

private:
    engine::UiObject* _left = nullptr;
    engine::UiObject* _right = nullptr;   // placed by its right edge
    std::function<void()> _closeCallback, _openCallback;
};

}   // namespace game
