#pragma once

#include "framework/ui/Window.h"
#include "net/sdk/ISSDK.h"

#include <memory>
#include <string>

namespace game {

class KitVideoView;

// Stands in for a rewarded video for a few seconds.
class KitVideoPresenter final : public PresenterOf<KitVideoView> {
public:
    void Open(std::string placement, std::shared_ptr<IIsRewardedVideo> listener);
    void OnClosed() override;
    void LookCloser();   // taps the advertisement
    void End(bool isRewarded);

private:
    engine::Task<> CountDown();

    std::string _placement;
    std::shared_ptr<IIsRewardedVideo> _listener;
    bool _isRewarded = false;
};

class KitVideoView final : public ViewOf<KitVideoPresenter> {
public:
    void SetUIConfig() override { SetConfig("KitVideoWin", UILayer::GMWin, CacheTime::Once); }
    void OnCreated() override;
};

}   // namespace game
