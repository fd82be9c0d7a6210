#pragma once

#include "engine/core/Clock.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"

namespace game {

class PotatoGiftView;

// The special gift: one pack that is offered for some hours after the player has first seen it. The Global row
// "PotatoGift" holds the hours, the money template and the bag.
class PotatoGiftPresenter final : public PresenterOf<PotatoGiftView>, public IPayListener {
public:
    static bool HasStarted();
    static int64_t GetRemainTime();   // in seconds, negative after the end; -1 before the start and once it is bought
    // The order's text is the id of the money template.
    static bool Delivery(const OrderExtData& extData);

    void Open();
    void OnUpdate(float) override;
    void OnClosed() override;

    void OnMoneyClick();
    void OnPaySuccess(const OrderExtData&) override { Close(); }

private:
    engine::Ticker _second{1, engine::Ticker::Time::Unscaled};
};

class PotatoGiftView final : public ViewOf<PotatoGiftPresenter> {
public:
    void SetUIConfig() override { SetConfig("PotatoGiftWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void SetRemainTime(int64_t seconds);
};

}   // namespace game
