#include "features/shop/offers/FirstRechargeWindow.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/Graph.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/FirstRechargeCfg.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;
using DayState = FirstRechargeState;

namespace {

constexpr std::string_view reason = TAEvents::NewResChangeReason::FirstChargeRewardReceive;

int AllPacksMoneyId() { return DataManager::GlobalInt("AllFirstMoneyId"); }

// A player can pay for a pack twice, if a pending order succeeds after he has bought the pack again. He can claim its
// days only once, so the rewards of the second one are added to `extra`.
void Deliver(const FirstRechargeCfg& pack, RewardMap& extra) {
    if (!FirstRechargePresenter::IsBought(pack.ID)) return PlayerManager::Ins().BuyFirstRecharge(pack.ID);
    for (const int bag : pack.Reward) DropBag::Of(bag).Roll(extra);
}

}   // namespace

bool FirstRechargePresenter::CheckPop() {
    return SystemUnlockManager::Ins().CheckSystemUnlockCondition(PlayerSystemUnlock::FirstRecharge) &&
           (!IsBought(1) || HasDayToTake());
}

bool FirstRechargePresenter::HasDayToTake() {
    return std::ranges::any_of(GetData<PlayerDB>().NewFirstRechargeBuyIds.Get(),
                               [](int packId) { return PlayerManager::Ins().CheckFirstRechargeReceive(packId); });
}

bool FirstRechargePresenter::IsBought(int packId) {
    return std::ranges::count(GetData<PlayerDB>().NewFirstRechargeBuyIds.Get(), packId) > 0;
}

DayState FirstRechargePresenter::GetCurState(int packId, int day) {
    if (!PlayerManager::Ins().CheckReceiveFirstReward(packId, day)) return DayState::CanReceive;
    const std::vector<int>* taken = GetData<PlayerDB>().NewFirstRechargeReceive->Find(packId);
    return taken && std::ranges::count(*taken, day) > 0 ? DayState::Received : DayState::Lock;
}

bool FirstRechargePresenter::Delivery(const OrderExtData& extData) {
    RewardMap extra;
    if (extData.Ext == std::to_string(extData.FuncId)) {   // all packs, whatever their good is now
        for (const FirstRechargeCfg& pack : AllRows<FirstRechargeCfg>()) Deliver(pack, extra);
    } else {
        const std::vector<int> fields = PayTool::ReadNumbers(extData.Ext, 1);
        const auto* pack = fields.empty() ? nullptr : AllRows<FirstRechargeCfg>().Find(fields[0]);
        if (!pack) return false;
        Deliver(*pack, extra);
    }
    if (!extra.empty()) SimTools::ShowReward({.RewardDic = std::move(extra)}, reason);
    CityEntries::RefreshAll();   // the special gift ends with the last pack
    return true;
}

void FirstRechargePresenter::OnCreated() {
    PlayerManager::Ins().ResetFirstShowTime();
    for (const FirstRechargeCfg& row : AllRows<FirstRechargeCfg>()) {
        Pack& pack = _packs.emplace_back(Pack{&row});
        for (const int bag : row.Reward) pack.Days.push_back(RewardTools::GetRewardsByBagIDNew(bag));
    }
    _life.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { View().SetRewardView(_curIndex); }));
}

void FirstRechargePresenter::OnClosed() { CityEntries::Refresh("FirstRecharge"); }

void FirstRechargePresenter::OnTabClick(int index) {
    if (index != _curIndex) SwitchPriceView(index, true);
}

void FirstRechargePresenter::OnMoneyClick() {
    PayTool::Pay(Current().MoneyTemplateId, std::to_string(Current().ID), *this);
}

void FirstRechargePresenter::OnAllMoneyClick() {
    PayTool::Pay(AllPacksMoneyId(), std::to_string(AllPacksMoneyId()), *this);
}

void FirstRechargePresenter::OnReceiveClick(int day) {
    const FirstRechargeCfg& pack = Current();
    const DayState state = GetCurState(pack.ID, day);
    if (state == DayState::Lock && IsBought(pack.ID)) SimTools::ShowStringTipHud("FirstRecharge_07");
    if (state != DayState::CanReceive) return;
    PlayerManager::Ins().ReceiveFirstReward(pack.ID, day);
    OfferTools::GrantBag(pack.Reward[size_t(day)], reason);
    View().SetRewardView(_curIndex);
}

void FirstRechargePresenter::OnPaySuccess(const OrderExtData&) {
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    View().SetRewardView(_curIndex);
}

void FirstRechargePresenter::SwitchPriceView(int index, bool scrolls) {
    _curIndex = index;
    View().SetRewardView(index);
    View().ShowPage(index, scrolls);
}

void FirstRechargeView::OnCreated() {
    for (const char* exit : {"btn_mask", "action/btn_close"}) OnClick(exit, [this] { HideWin(); });
    OnClick("action/btn_buy", &FirstRechargePresenter::OnMoneyClick);
    // The good for all packs is not on sale: the package keeps its button hidden.
    OnClick("action/btn_buyAll", &FirstRechargePresenter::OnAllMoneyClick);
    Part("action/btn_buyAll").SetTitle(PayTool::PriceText(AllPacksMoneyId()));
    Part<List>("action/list_price").Scroll()->SetTouchable(false);
    OfferTools::AddStars(Part<engine::Graph>("action/starEffect"));
}

void FirstRechargeView::SetRewardView(int selected) {
    const auto& packs = Presenter().Packs();
    const FirstRechargeCfg& row = *packs[size_t(selected)].Row;
    auto& panel = Part<UiComponent>("action");
    panel.GetController("pack").SetIndex(selected);
    panel.GetController("bought").SetIndex(FirstRechargePresenter::IsBought(row.ID));
    panel.Get("text_title_main").SetTitle(Text(row.Name));
    panel.Get("text_title_des").SetTitle(Text(row.Description));
    panel.Get("text_title_discount").SetTitle(Text(row.Discount));
    panel.Get("btn_buy").SetTitle(PayTool::PriceText(row.MoneyTemplateId));

    auto &tabs = panel.Get<List>("list_btn"), &pages = panel.Get<List>("list_price");
    tabs.SetCount(int(packs.size()));
    pages.SetCount(int(packs.size()));
    for (int index = 0; index < int(packs.size()); ++index) {
        FillTab(static_cast<UiComponent&>(*tabs.ItemAt(index)), index, index == selected);
        pages.ItemAt(index)->SetName(fmt::format("page{}", index));
        auto& days = static_cast<UiComponent*>(pages.ItemAt(index))->Get<List>("list_day");
        days.SetCount(int(packs[size_t(index)].Days.size()));
        for (int day = 0; day < days.Count(); ++day)
            FillDay(static_cast<UiComponent&>(*days.ItemAt(day)), index, day, index == selected);
    }
}

void FirstRechargeView::ShowPage(int selected, bool scrolls) {
    auto& pages = Part<List>("action/list_price");
    pages.SetPage(selected, scrolls);
    auto& days = static_cast<UiComponent*>(pages.ItemAt(selected))->Get<List>("list_day");
    for (int day = 0; day < days.Count(); ++day)
        static_cast<UiComponent*>(days.ItemAt(day))->GetTransition("grow").Play();
    Part<UiComponent>("action").GetTransition("step_up").Play();
}

void FirstRechargeView::FillTab(UiComponent& tab, int index, bool isSelected) {
    const FirstRechargeCfg& row = *Presenter().Packs()[size_t(index)].Row;
    tab.SetName(fmt::format("tab{}", index));
    tab.SetTitle(PayTool::PriceText(row.MoneyTemplateId));
    tab.GetController("status").SetIndex(isSelected);
    tab.GetController("reddot").SetIndex(PlayerManager::Ins().CheckFirstRechargeReceive(row.ID));
    OnClick(tab, &FirstRechargePresenter::OnTabClick, index);
}

void FirstRechargeView::FillDay(UiComponent& card, int index, int day, bool isSelected) {
    const FirstRechargePresenter::Pack& pack = Presenter().Packs()[size_t(index)];
    const DayState state = FirstRechargePresenter::GetCurState(pack.Row->ID, day);
    card.SetName(fmt::format("day{}", day));
    card.GetController("bg").SetIndex(index);
    card.GetController("status").SetPage(state == DayState::Lock         ? "lock"
                                         : state == DayState::CanReceive ? "open"
                                                                         : "taken");
    card.Get("text_day").SetTitle(Text(fmt::format("FirstRecharge_day0{}", day + 1)));
    OnClick(card, &FirstRechargePresenter::OnReceiveClick, day);

    auto& light = card.Get<UiComponent>("liuguang");
    light.SetVisible(isSelected && state == DayState::CanReceive);
    if (light.IsVisible()) OfferTools::CreatLiuGuangLight(light);

    const std::vector<RewardShow>& rewards = pack.Days[size_t(day)];
    for (size_t i = 0; auto* cell = card.Child<UiComponent>(fmt::format("reward_{}", i + 1)); ++i) {
        cell->SetVisible(i < rewards.size());
        if (i >= rewards.size()) continue;
        RewardTools::SetRewardLabel(*cell, rewards[i], false);
        OnClick(*cell, [id = rewards[i].Id, state] {
            if (state == DayState::Lock) PopUpTools::ShowPopUp(id, false);
        });
    }
}

void FirstRechargeView::HideWin() {
    if (!IsOpeningFinished() || !IsTouchable()) return;
    const auto* city = GetWindow<CityPresenter>();
    if (!city) return Close();
    Spawn(_openLife, OfferTools::CloseInto(this, &Part("action"), city->GetBtnFlyPos("FirstRecharge")));
}

}   // namespace game
