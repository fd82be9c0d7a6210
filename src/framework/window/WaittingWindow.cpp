/*
 * Configures the waiting window and plays its Close transition as the closing animation, which
 * lasts until the transition ends.
 */
#include "framework/window/WaittingWindow.h"

#include "framework/ui/WindowKit.h"

namespace game {

void WaittingView::SetUIConfig() { SetConfig("WaittingWin", UILayer::LoadingWin, CacheTime::Once); }

engine::Task<> WaittingView::DoCloseAnimation() { co_await Content()->GetTransition("Close").Play(); }

}   // namespace game
