#pragma once

#include "engine/core/Callback.h"
#include "features/shop/ADTool.h"
#include "framework/ui/Window.h"

namespace game {

class AdvertisementView;

// Shows the reward for a video, and offers to watch it or to buy the ad-free card. Open it through ADTool.
class AdvertisementPresenter final : public PresenterOf<AdvertisementView> {
public:
    using Handler = engine::Callback<void(EAdConfirmType)>;

    void Open(const std::string& info, Handler onChoice);
    bool TakesNewArgs() const override { return true; }
    void Choose(EAdConfirmType choice);
    void OfferCard();

private:
    Handler _onChoice;
};

class AdvertisementView final : public ViewOf<AdvertisementPresenter> {
public:
    void SetUIConfig() override { SetConfig("ADWin", UILayer::TopWin, CacheTime::Max); }
    void OnCreated() override;
    void SetInfo(std::string_view info) { Part("ActMain/text_info").SetTitle(info); }
};

}   // namespace game
