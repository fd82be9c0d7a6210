#pragma once

#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"

namespace game {

class GiftPackPushView;
struct TimeGiftPackCfg;

// Sells a pack that GiftPackPushManager has put on offer, until its time is up.
class GiftPackPushPresenter final : public PresenterOf<GiftPackPushView>, public IPayListener {
public:
    // The order's text is the pack's id. A pack that has expired meanwhile is still delivered.
    static bool Delivery(const OrderExtData& extData);

    void Open(int packId);
    bool TakesNewArgs() const override { return true; }
    void OnUpdate(float) override;

    void OnPurchaseBtnClick();
    void OnPaySuccess(const OrderExtData& extData) override;

private:
    void OnTick();

    const TimeGiftPackCfg* _pack = nullptr;
    int64_t _shownSeconds = -1;
};

class GiftPackPushView final : public ViewOf<GiftPackPushPresenter> {
public:
    void SetUIConfig() override { SetConfig("GiftPackPushWin", UILayer::TopWin, CacheTime::Max); }
    void OnCreated() override;

    void SetPack(const TimeGiftPackCfg& pack);
    void SetRemainTime(int64_t seconds);
};

}   // namespace game
