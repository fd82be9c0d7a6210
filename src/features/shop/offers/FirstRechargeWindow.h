#pragma once

#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"
#include "ui_common/rewards/RewardShow.h"

#include <vector>

namespace game {

class FirstRechargeView;
struct FirstRechargeCfg;

enum class FirstRechargeState { CanReceive, Lock, Received };

// The offer for new players: packs that give a reward on the day of the purchase and on each of the next two days. Days
// change at midnight UTC.
class FirstRechargePresenter final : public PresenterOf<FirstRechargeView>, public IPayListener {
public:
    // A pack with one roll of each day's bag, for display.
    struct Pack {
        const FirstRechargeCfg* Row = nullptr;
        std::vector<std::vector<RewardShow>> Days = {};
    };

    static bool CheckPop();
    static bool HasDayToTake();   // of any pack
    static bool IsBought(int packId);
    static FirstRechargeState GetCurState(int packId, int day);
    // The order's text is the pack's id, unless the good is the one for all packs.
    static bool Delivery(const OrderExtData& extData);

    void OnCreated() override;
    void Open() { SwitchPriceView(0, false); }
    void OnClosed() override;

    const std::vector<Pack>& Packs() const { return _packs; }
    void OnTabClick(int index);
    void OnMoneyClick();
    void OnAllMoneyClick();
    void OnReceiveClick(int day);
    void OnPaySuccess(const OrderExtData&) override;

private:
    void SwitchPriceView(int index, bool scrolls);
    const FirstRechargeCfg& Current() const { return *_packs[size_t(_curIndex)].Row; }

    std::vector<Pack> _packs;
    int _curIndex = 0;
};

class FirstRechargeView final : public ViewOf<FirstRechargePresenter> {
public:
    void SetUIConfig() override { SetConfig("FirstChargeWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetRewardView(int selected);
    void ShowPage(int selected, bool scrolls);   // animates its days

private:
    void FillTab(engine::UiComponent& tab, int index, bool isSelected);
    void FillDay(engine::UiComponent& card, int index, int day, bool isSelected);
    void HideWin();
};

}   // namespace game
