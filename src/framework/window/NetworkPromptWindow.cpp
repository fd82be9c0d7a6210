#include "framework/window/NetworkPromptWindow.h"

#include "engine/ui/Button.h"
#include "framework/ZaveDedi.h"

namespace game {

engine::Completion<> NetworkPromptWinPresenter::Ask() {
    const engine::Args noCallback(1);   // the window may still know the one before
    return ZaveDedi::UIMgr().ShowWindowAsync<NetworkPromptWinPresenter>(noCallback);
}

void NetworkPromptWinPresenter::OnOpened(const engine::Args& args) {
    if (!args.empty()) _callback = engine::Arg<std::function<void()>>(args, 0);
}

void NetworkPromptWinPresenter::OnClosed() {
    if (_callback) _callback();
}

void NetworkPromptWinPresenter::CloseWin() { ZaveDedi::UIMgr().HideWindow<NetworkPromptWinPresenter>(); }

void NetworkPromptWinView::SetUIConfig() { SetConfig("NetworkPromptWin", UILayer::LoadingWin, CacheTime::Once); }

// It may open before there are translated texts.
void NetworkPromptWinView::OnCreated() {
    auto& board = Content()->Get<engine::UiComponent>("ActMain");
    board.Get("title_top").SetTitle("Error");
    board.Get("title_content").SetTitle("Network Error");
    auto& retry = board.Get<engine::Button>("btn_submit");
    retry.SetTitle("Retry");
    retry.SetClick([this] { Presenter<NetworkPromptWinPresenter>().CloseWin(); });
}

}   // namespace game
