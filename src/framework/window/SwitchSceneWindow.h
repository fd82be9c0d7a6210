#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/UIManager.h"

namespace game {

class SwitchSceneView;

// The curtain between two scenes. It closes when the window opens; the code that has loaded the next scene opens it
// again, which also closes the window.
class SwitchScenePresenter final : public PresenterOf<SwitchSceneView> {
public:
    // The functions are called once the curtain has closed, and once it has opened again.
    void Open(engine::Callback<void()> onCovered, engine::Callback<void()> onUncovered);
    void OpenTween();
};

class SwitchSceneView final : public ViewOf<SwitchScenePresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;

    void CloseTween(engine::Callback<void()> onCovered, engine::Callback<void()> onUncovered);
    void OpenTween();

private:
    engine::UiObject* _left = nullptr;
    engine::UiObject* _right = nullptr;   // placed by its right edge
    engine::Callback<void()> _closeCallback, _openCallback;
};

}   // namespace game
