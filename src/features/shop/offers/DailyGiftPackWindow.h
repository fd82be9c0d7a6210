#pragma once

#include "engine/core/Clock.h"
#include "features/shop/offers/DailyGifts.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>

namespace game {

class DailyGiftPackView;
struct RewardShow;

// Daily, weekly and monthly gifts on three tabs, below the month's stage rewards. DailyGifts has the rules.
class DailyGiftPackPresenter final : public PresenterOf<DailyGiftPackView>, public IPayListener {
public:
    void Open(std::optional<DailyGiftPackType> tab);
    void OnUpdate(float) override;
    void OnClosed() override;

    void OnTabClick(DailyGiftPackType tab);
    void OnClickGift(int giftId);
    void OnStageRewardClick(int index, int rewardId);
    void OnPaySuccess(const OrderExtData&) override { RefreshView(); }

    void RefreshView();

private:
    void RefreshRedDots(const std::vector<GiftStruct>& gifts);
    void RefreshRewardProgressView();
    void RefreshTimers();

    DailyGiftPackType _currentPart = DailyGiftPackType::DailyGiftPack;
    int _shownMonth = 0;   // the start of the month that is shown
    engine::Ticker _second{1, engine::Ticker::Time::Unscaled};
};

class DailyGiftPackView final : public ViewOf<DailyGiftPackPresenter> {
public:
    void SetUIConfig() override { SetConfig("DailyGiftPackWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetTab(DailyGiftPackType tab, bool isAnimated);
    void SetTabRedDot(DailyGiftPackType tab, bool isOn);
    void SetGifts(const std::vector<GiftStruct>& gifts);
    void SetStages(const std::vector<RewardShow>& rewards, const std::vector<int>& needDays, int rechargeDay);
    void SetTimers(int64_t listSeconds, int64_t stageSeconds);

private:
    void SetGift(engine::UiComponent& item, const GiftStruct& gift);
    engine::UiComponent& TabButton(DailyGiftPackType tab) const;

    std::optional<ResourcesBar> _resBar;
    std::vector<engine::UiObject*> _stageItems;
};

}   // namespace game
