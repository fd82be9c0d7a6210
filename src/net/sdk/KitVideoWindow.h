#pragma once

#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"
#include "net/sdk/ISSDK.h"

#include <memory>
#include <string>

namespace game {

// Plays the part of a rewarded video for a few seconds. Arguments: the placement, and
// std::shared_ptr<IIsRewardedVideo>.
class KitVideoPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnClosed() override;
    void LookCloser();   // at what is advertised
    void End(bool isRewarded);

private:
    engine::Task<> CountDown();

    std::string _placement;
    std::shared_ptr<IIsRewardedVideo> _listener;
    bool _isRewarded = false;
};

class KitVideoView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("KitVideoWin", UILayer::GMWin, CacheTime::Once); }
    void OnCreated() override;
};

}   // namespace game
