#include "framework/window/SwitchSceneWindow.h"

#include "engine/ui/UiRoot.h"
#include "engine/ui/UiTweens.h"
#include "framework/ZaveDedi.h"

namespace game {

using engine::Axis;

void SwitchScenePresenter::OnOpened(const engine::Args&) { View<SwitchSceneView>().CloseTween(); }
void SwitchScenePresenter::OpenTween() { View<SwitchSceneView>().OpenTween(); }

void SwitchSceneView::SetUIConfig() { SetConfig("SwitchSceneWin", UILayer::LoadingWin, CacheTime::Once); }

void SwitchSceneView::OnCreated() {
    _left = &Content()->Get("left");
    _right = &Content()->Get("right");
    _right->SetPivot(1, 0, true);
}

void SwitchSceneView::OnOpened(const engine::Args& args) {
    if (args.size() > 0) _closeCallback = engine::Arg<std::function<void()>>(args, 0);
    if (args.size() > 1) _openCallback = engine::Arg<std::function<void()>>(args, 1);
}

void SwitchSceneView::CloseTween() {
    constexpr float seconds = 0.1f;
    const float width = engine::UiRoot::Get().Width();
    _left->SetPosition(-_left->Width(), 0);
    TweenPosition(*_left, Axis::X, 0, seconds);
    _right->SetPosition(width + _right->Width(), 0);
    TweenPosition(*_right, Axis::X, width, seconds).OnDone([this] {
        if (_closeCallback) _closeCallback();
    });
}

// Also while the game stands still.
void SwitchSceneView::OpenTween() {
    constexpr float seconds = 0.2f;
    const float width = engine::UiRoot::Get().Width();
    _left->SetPosition(0, 0);
    TweenPosition(*_left, Axis::X, -_left->Width(), seconds).Unscaled();
    _right->SetPosition(width, 0);
    TweenPosition(*_right, Axis::X, width + _right->Width(), seconds).Unscaled().OnDone([this] {
        if (_openCallback) _openCallback();
        ZaveDedi::UIMgr().HideWindow<SwitchScenePresenter>();
    });
}

}   // namespace game
