#include "app/LoadingWindow.h"

#include "app/LoadingWinTool.h"

namespace game {

void LoadingPresenter::OnOpened(const engine::Args& args) {
    if (const auto openAction = engine::Arg<std::function<void()>>(args, 0)) openAction();
}

void LoadingView::SetUIConfig() { SetConfig("LoadingNewWin", UILayer::LoadingWin, CacheTime::Once); }
void LoadingView::OnCreated() { LoadingWinTool::Fill(*Content()); }

}   // namespace game
