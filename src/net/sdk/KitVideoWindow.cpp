#include "net/sdk/KitVideoWindow.h"

#include "engine/core/task/Wait.h"
#include "framework/ui/WindowKit.h"

#include <utility>

namespace game {

void KitVideoPresenter::Open(std::string placement, std::shared_ptr<IIsRewardedVideo> listener) {
    _placement = std::move(placement);
    _listener = std::move(listener);
    _isRewarded = false;
    Spawn(_openLife, CountDown());
}

engine::Task<> KitVideoPresenter::CountDown() {
    constexpr int videoSeconds = 5;
    for (int left = videoSeconds; left > 0; --left) {
        View().Part("text_left").SetTitle(std::to_string(left));
        co_await engine::DelayReal(1000);
    }
    End(true);
}

void KitVideoPresenter::LookCloser() {
    if (_listener) ISSDK::Ins().Click(_placement, _listener);
}

void KitVideoPresenter::End(bool isRewarded) {
    _isRewarded = isRewarded;
    Close();
}

void KitVideoPresenter::OnClosed() {
    if (const auto listener = std::exchange(_listener, {})) ISSDK::Ins().End(_placement, listener, _isRewarded);
}

void KitVideoView::OnCreated() {
    OnClick("btn_skip", &KitVideoPresenter::End, false);
    OnClick("ship", &KitVideoPresenter::LookCloser);
}

}   // namespace game
