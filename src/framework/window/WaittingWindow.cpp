#include "framework/window/WaittingWindow.h"

namespace game {

void WaittingView::SetUIConfig() { SetConfig("WaittingWin", UILayer::LoadingWin, CacheTime::Once); }

engine::Task<> WaittingView::DoOpenAnimation() {
    Content()->GetTransition("Open").Play();
    co_return;
}

engine::Task<> WaittingView::DoCloseAnimation() { co_await Content()->GetTransition("Close").Play(); }

}   // namespace game
