#include "app/LoadingWindow.h"

#include "app/LoadingWinTool.h"
#include "engine/core/Callback.h"
#include "framework/ui/WindowKit.h"

namespace game {

void LoadingPresenter::Open(engine::Callback<void()> onShown) {
    if (onShown) onShown();
}

void LoadingView::SetUIConfig() { SetConfig("LoadingNewWin", UILayer::LoadingWin, CacheTime::Once); }
void LoadingView::OnCreated() { LoadingWinTool::Fill(*Content()); }

}   // namespace game
