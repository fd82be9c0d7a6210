/*
 * Shows a network error with a retry button and lets the caller wait for it. The button merely
 * closes the window, and the closing is what completes the result of Ask and calls the callback,
 * if there is one.
 */
#include "framework/window/NetworkPromptWindow.h"

#include "framework/ui/WindowKit.h"

namespace game {

engine::Completion<> NetworkPromptWinPresenter::Ask() { return ShowWindowAsync<NetworkPromptWinPresenter>(); }

// The callback is empty when the window was opened through Ask, which passes no argument.
void NetworkPromptWinPresenter::OnClosed() {
    if (_callback) _callback();
}

void NetworkPromptWinView::SetUIConfig() { SetConfig("NetworkPromptWin", UILayer::LoadingWin, CacheTime::Once); }

// It may open before the language tables are loaded.
void NetworkPromptWinView::OnCreated() {
    auto& board = Part<engine::UiComponent>("ActMain");
    board.Get("title_top").SetTitle("Error");
    board.Get("title_content").SetTitle("Network Error");
    board.Get("btn_submit").SetTitle("Retry");
    CloseOnClick("ActMain/btn_submit");
}

}   // namespace game
