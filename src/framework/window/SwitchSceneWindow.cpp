/*
 * Moves two halves of a curtain in from the sides and, on a later call, out again. Opening the
 * window starts CloseTween, which keeps both callbacks in the view; OpenTween needs the second one
 * later, then closes the window. The names refer to the curtain, not to the window.
 */
#include "framework/window/SwitchSceneWindow.h"

#include "engine/core/Callback.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/UiTweens.h"
#include "framework/ui/WindowKit.h"

namespace game {

using engine::Axis;

void SwitchScenePresenter::Open(engine::Callback<void()> onCovered, engine::Callback<void()> onUncovered) {
    View().CloseTween(std::move(onCovered), std::move(onUncovered));
}
void SwitchScenePresenter::OpenTween() { View().OpenTween(); }

void SwitchSceneView::SetUIConfig() { SetConfig("SwitchSceneWin", UILayer::LoadingWin, CacheTime::Once); }

void SwitchSceneView::OnCreated() {
    _left = &Part("left");
    _right = &Part("right");
    _right->SetPivot(1, 0, true);
}

void SwitchSceneView::CloseTween(engine::Callback<void()> onCovered, engine::Callback<void()> onUncovered) {
    _closeCallback = std::move(onCovered);
    _openCallback = std::move(onUncovered);
    constexpr float seconds = 0.1f;
    const float width = engine::UiRoot::Get().Width();
    _left->SetPosition(-_left->Width(), 0);
    TweenPosition(*_left, Axis::X, 0, seconds);
    // The right half is placed by its right edge. With a screen of 1000 and a half of 600 it
    // starts at 1600, just outside the screen, and ends at 1000.
    _right->SetPosition(width + _right->Width(), 0);
    // Both halves take the same time, so the end of this one stands for both.
    TweenPosition(*_right, Axis::X, width, seconds).OnDone([this] {
        if (_closeCallback) _closeCallback();
    });
}

// Also runs while the game is paused.
void SwitchSceneView::OpenTween() {
    constexpr float seconds = 0.2f;
    const float width = engine::UiRoot::Get().Width();
    _left->SetPosition(0, 0);
    TweenPosition(*_left, Axis::X, -_left->Width(), seconds).Unscaled();
    _right->SetPosition(width, 0);
    TweenPosition(*_right, Axis::X, width + _right->Width(), seconds).Unscaled().OnDone([this] {
        // The callback runs before Close, while the window is still open.
        if (_openCallback) _openCallback();
        Close();
    });
}

}   // namespace game
