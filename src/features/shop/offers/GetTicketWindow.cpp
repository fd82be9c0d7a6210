#include "features/shop/offers/GetTicketWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "features/shop/ADTool.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/tools/OfferTexts.h"

#include <cmath>
#include <utility>

namespace game {

namespace Ads = GameConfig::Ads;
namespace ItemId = GameConfig::ItemId;
namespace Reason = TAEvents::NewResChangeReason;

namespace {

PlayerDB& Player() { return GetData<PlayerDB>(); }
const ItemsCfg& Ticket() { return GetRow<ItemsCfg>(ItemId::Ticket); }

int DiamondPrice() { return int(std::ceil(Ticket().PurchasePrice * float(Ads::DiamondTicket))); }
int AdsLeft() { return std::max(0, Ads::AdTicketTimes - Player().AdTicketTimes); }
int PurchasesLeft() { return std::max(0, Ads::DiamondBuyTicketTimes - Player().BuyTicketWithDiamondTimes); }

void GrantTickets(int count, std::string_view reason) {
    SimDataManager::Ins().TicketChanged(count, reason);
    SoundManager::Ins().PlayEft(SoundNameDefine::ShopBuy);
}

}   // namespace

void GetTicketPresenter::Open(std::optional<bool>, engine::Callback<void()> callback) {
    _callback = std::move(callback);
    Refresh();
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { Refresh(); }));
}

void GetTicketPresenter::OnBuyClick() {
    if (PurchasesLeft() < 1) return SimTools::ShowStringTipHud("TIPS_PURCHASE_LIMIT");
    if (!SimDataManager::Ins().TrySpend(ItemId::Diamond, DiamondPrice(), Reason::DiamondBuyTicket)) {
        SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
        PopUpTools::CheckResLackPop(ItemId::Diamond, DiamondPrice());
        return;
    }
    ++Player().BuyTicketWithDiamondTimes;
    GrantTickets(Ads::DiamondTicket, Reason::DiamondBuyTicket);
    SimTools::ShowStringTipHud("TIPS_PURCHASE_SUCCESSFUL");
    Finish();
}

void GetTicketPresenter::OnAdClick() {
    if (AdsLeft() < 1) return SimTools::ShowStringTipHud("ad_no_times");
    ADTool::CheckOrShowAdConfirmDialog(Text("R7_AD_Tip1"), AdSuccess);
}

// The window may be gone by the end of the video.
void GetTicketPresenter::AdSuccess() {
    ++Player().AdTicketTimes;
    GrantTickets(Ads::AdTicket, Reason::AdBuyTicket);
    if (auto* window = GetWindow<GetTicketPresenter>()) window->Finish();
}

void GetTicketPresenter::Refresh() { View().SetView(DiamondPrice(), AdsLeft(), PurchasesLeft()); }

void GetTicketPresenter::Finish() {
    Close();
    if (const auto callback = std::exchange(_callback, {})) callback();
}

void GetTicketView::OnCreated() {
    CloseOnLateClick("ActMain/btn_close");
    OnLateClick("ActMain/btn_buy", &GetTicketPresenter::OnBuyClick);
    OnLateClick("ActMain/btn_ad", &GetTicketPresenter::OnAdClick);
    const std::string icon = PathDF::Common + Ticket().Icon;
    Part("ActMain/icon_award_ad").SetIcon(icon);
    Part("ActMain/icon_award_multi").SetIcon(icon + "_multi");
    Part("ActMain/title_quantity").SetTitle("x" + std::to_string(Ads::AdTicket));
    Part("ActMain/title_quantity_ad").SetTitle("x" + std::to_string(Ads::DiamondTicket));
}

void GetTicketView::SetView(int price, int adsLeft, int purchasesLeft) {
    SetItemPrice(Part<engine::UiComponent>("ActMain/btn_buy"), ItemId::Diamond, price);
    Part<engine::UiComponent>("ActMain/btn_ad").GetController("isGray").SetIndex(adsLeft < 1);
    Part("ActMain/ad_text_tag").SetTitle(Text("Common_LeftTime") + std::to_string(adsLeft));
    Part("ActMain/diamond_text_tag").SetTitle(Text("Common_LeftTime") + std::to_string(purchasesLeft));
}

}   // namespace game
