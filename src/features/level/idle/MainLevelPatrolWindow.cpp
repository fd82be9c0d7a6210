#include "features/level/idle/MainLevelPatrolWindow.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/LevelData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/level/idle/AFKTool.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/shop/ADTool.h"
#include "features/shop/MonthCardTool.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "features/shop/offers/GetTicketWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/XLevelCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/OfferTexts.h"

#include <algorithm>

namespace game {

namespace {

using GameConfig::ItemId::Ticket;
namespace Reason = TAEvents::NewResChangeReason;

int PassItem() { return DataManager::GlobalInt("PatrolTicketConsumption", 0); }
int PassCost() { return DataManager::GlobalInt("PatrolTicketConsumption", 1); }
int TicketCost() { return DataManager::GlobalInt("PatroCostAndReward"); }
int DailyTimes() { return DataManager::GlobalInt("PatroFreeTimes"); }

bool Holds(int item, int count) { return SimDataManager::Ins().GetResItemNum(item) >= count; }
bool HasCard() { return MonthCardTool::IsMonthCardValid(MonthCardType::Diamond); }
bool HasAd() { return GetData<LevelData>().AFKAdTimes < GameConfig::Ads::AFKADTimes; }
// With the card the player may have gone beyond the limit.
int TimesLeft() { return std::max(DailyTimes() - GetData<LevelData>().PatrolTimes, 0); }
bool AreTicketPatrolsUsedUp() { return !HasCard() && TimesLeft() == 0; }

RewardMap RollPatrol() { return DropBag::Of(AFKTool::RewardLevel().PatrolReward).Roll(); }

// After a video the window may be gone.
void StartPatrol() {
    const RewardMap rewards = RollPatrol();
    RewardTools::ReceiveCommonItemDict(rewards, Reason::PatrolReward);
    ++GetData<PlayerDB>().PatrolTimes;   // tasks read it when they get the event
    ZaveDedi::EventMgr().Send(EventConfig::Task::OnPatrol);
    RewardPopPresenter::Show(rewards);
    if (auto* window = GetWindow<MainLevelPatrolPresenter>()) window->SetView();
}

void AdSuccess() {
    if (!HasAd()) return;
    ++GetData<LevelData>().AFKAdTimes;
    StartPatrol();
}

}   // namespace

void MainLevelPatrolPresenter::Open() {
    SetView();
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { SetView(); }));
}

void MainLevelPatrolPresenter::OnClosed() { DivineTreeManager::Ins().RefreshReddot(); }

void MainLevelPatrolPresenter::SetView() {
    const bool hasPass = Holds(PassItem(), PassCost());
    const int item = hasPass ? PassItem() : Ticket, cost = hasPass ? PassCost() : TicketCost();
    View().SetView({.PriceItem = item,
                    .Price = cost,
                    .HasAd = HasAd(),
                    .HasCard = HasCard(),
                    .TimesLeft = TimesLeft(),
                    .DailyTimes = DailyTimes(),
                    .IsUsedUp = !hasPass && AreTicketPatrolsUsedUp(),
                    .Preview = RollPatrol()});
}

void MainLevelPatrolPresenter::OnConfirmClick() {
    if (!TakesTaps()) return;
    if (SimDataManager::Ins().TrySpend(PassItem(), PassCost(), Reason::PatrolConsume) || PayWithTickets())
        StartPatrol();
}

void MainLevelPatrolPresenter::OnAdClick() {
    if (TakesTaps() && HasAd()) ADTool::CheckOrShowAdConfirmDialog(Text("AD_WATCH_Idle"), AdSuccess);
}

void MainLevelPatrolPresenter::OnCardClick() {
    if (!TakesTaps()) return;
    ShowWindow<MonthCardPresenter>();
    Close();
}

// The reward pop-up needs a frame to cover the buttons.
bool MainLevelPatrolPresenter::TakesTaps() const {
    return View().IsOpeningFinished() && !GetWindow<RewardPopPresenter>();
}

// Shows a tip if it returns false.
bool MainLevelPatrolPresenter::PayWithTickets() {
    if (!Holds(Ticket, TicketCost())) {
        ShowWindow<GetTicketPresenter>();
        Close();
        return false;
    }
    if (AreTicketPatrolsUsedUp()) {
        SimTools::ShowStringTipHud("Tips_num_error_1");
        return false;
    }
    ++GetData<LevelData>().PatrolTimes;
    return SimDataManager::Ins().TicketChanged(-TicketCost(), Reason::MainLevelPatrolConsumeTicket);
}

void MainLevelPatrolView::OnCreated() {
    for (const char* button : {"btn_mask", "act/btn_close"}) CloseOnLateClick(button);
    OnClick("act/btn_confirm", &MainLevelPatrolPresenter::OnConfirmClick);
    OnClick("act/btn_ad", &MainLevelPatrolPresenter::OnAdClick);
    OnClick("act/loader_add", &MainLevelPatrolPresenter::OnCardClick);
}

void MainLevelPatrolView::SetView(const PatrolOffer& offer) {
    auto& body = Part<engine::UiComponent>("act");
    body.GetController("vip").SetIndex(offer.HasCard);
    body.Get("btn_ad").SetVisible(offer.HasAd);
    body.Get("text_times_count").SetTitle(engine::Format("{0}/{1}", offer.TimesLeft, offer.DailyTimes));

    auto& confirm = body.Get<engine::UiComponent>("btn_confirm");
    SetItemPrice(confirm, offer.PriceItem, offer.Price);
    confirm.GetController("color").SetPage(offer.IsUsedUp ? "grey" : "gold");

    RewardList::Fill(body.Get<engine::List>("list_reward"), offer.Preview);
}

}   // namespace game
