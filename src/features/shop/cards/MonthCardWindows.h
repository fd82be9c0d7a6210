#pragma once

#include "features/shop/MonthCardTool.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"

#include <optional>

namespace game {

class CardSaleView;
class MonthCardView;
class AdMonthCardView;
class MonthCardExchangeView;
class MonthCardRewardView;

// Sells one of the two cards for a week, a month or a season.
class CardSalePresenter : public PresenterOf<CardSaleView>, public IPayListener {
public:
    // The order's text is the duration as a number.
    static bool Delivery(MonthCardType type, const OrderExtData& extData);

    explicit CardSalePresenter(MonthCardType type) : Type(type) {}
    void Buy(MonthCardDurationType duration);
    void OnPaySuccess(const OrderExtData&) override {}   // the view updates itself when the deadline changes

    const MonthCardType Type;
};

class CardSaleView : public ViewOf<CardSalePresenter> {
public:
    // The parts of the component MonthCardWin.Sale, which the chess VIP window is built from as well.
    static void FillPlan(engine::UiComponent& plan, const MonthlyCardCfg& card);
    static void FillStatus(engine::UiComponent& status, bool isActive, std::string_view whatIsLeft);

    void OnCreated() override;
    void OnOpened() override { RefreshState(); }
    void OnUpdate(float) override { RefreshState(); }

    // Nothing in the game calls these yet.
    void SetExchangeRedPoint(bool isShown);   // a red dot for a card that the player can get for items

private:
    void RefreshState();

    std::optional<int64_t> _shownSeconds;
};

class MonthCardPresenter final : public CardSalePresenter {
public:
    using ViewType = MonthCardView;
    MonthCardPresenter() : CardSalePresenter(MonthCardType::Diamond) {}
};

class MonthCardView final : public CardSaleView {
public:
    using PresenterType = MonthCardPresenter;
    void SetUIConfig() override { SetConfig("MonthCardWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
};

class AdMonthCardPresenter final : public CardSalePresenter {
public:
    using ViewType = AdMonthCardView;
    AdMonthCardPresenter() : CardSalePresenter(MonthCardType::AD) {}
};

class AdMonthCardView final : public CardSaleView {
public:
    using PresenterType = AdMonthCardPresenter;
    void SetUIConfig() override { SetConfig("AdMonthCardWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;
};

// Exchanges items for a Diamond card. Nothing in the game opens it.
class MonthCardExchangePresenter final : public PresenterOf<MonthCardExchangeView> {
public:
    void Open();
    void Exchange();
};

class MonthCardExchangeView final : public ViewOf<MonthCardExchangePresenter> {
public:
    void SetUIConfig() override { SetConfig("MonthCardExchangeWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void SetPrice(int itemId, int need, int days);
};

// Grants the daily rewards of the Diamond card that are due. It closes only when the player takes them, or when a new
// card pays them.
class MonthCardRewardPresenter final : public PresenterOf<MonthCardRewardView> {
public:
    void Open(int days);
    void Receive();

private:
    int _days = 0;
};

class MonthCardRewardView final : public ViewOf<MonthCardRewardPresenter> {
public:
    void SetUIConfig() override { SetConfig("MonthCardRewardWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override { OnClick("act/btn_receive", &MonthCardRewardPresenter::Receive); }
    void SetRewards(int days, const RewardMap& rewards);
};

// The windows above with their buttons in the city, their pop-ups, deliveries and perks.
void RegisterMonthCards();

}   // namespace game
