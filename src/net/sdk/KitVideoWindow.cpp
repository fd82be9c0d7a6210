#include "net/sdk/KitVideoWindow.h"

#include "engine/core/Wait.h"
#include "engine/ui/Button.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

#include <utility>

namespace game {

void KitVideoPresenter::OnOpened(const engine::Args& args) {
    _placement = args.at(0).Get<std::string>().value_or("");
    _listener = args.at(1).Get<std::shared_ptr<IIsRewardedVideo>>();
    _isRewarded = false;
    Spawn(_openLife, CountDown());
}

engine::Task<> KitVideoPresenter::CountDown() {
    constexpr int videoSeconds = 5;
    for (int left = videoSeconds; left > 0; --left) {
        View().Content()->Get("text_left").SetTitle(std::to_string(left));
        co_await engine::DelayReal(1000);
    }
    End(true);
}

void KitVideoPresenter::LookCloser() {
    if (_listener) ISSDK::Ins().Click(_placement, _listener);
}

void KitVideoPresenter::End(bool isRewarded) {
    _isRewarded = isRewarded;
    ZaveDedi::UIMgr().HideWindow<KitVideoPresenter>();
}

void KitVideoPresenter::OnClosed() {
    if (const auto listener = std::exchange(_listener, {})) ISSDK::Ins().End(_placement, listener, _isRewarded);
}

void KitVideoView::OnCreated() {
    Content()->Get<engine::Button>("btn_skip").SetClick([this] { Presenter<KitVideoPresenter>().End(false); });
    Content()->Get("ship").SetClick([this] { Presenter<KitVideoPresenter>().LookCloser(); });
}

}   // namespace game
