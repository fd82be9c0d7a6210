/*
 * Lets the player watch a video, decline, or buy the ad-free card, and reports the choice through
 * one handler. Choose answers directly, while OfferCard passes the handler to SellCard, which
 * answers once the card window is closed.
 */
#include "features/shop/AdvertisementWindow.h"

#include "features/shop/MonthCardTool.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "framework/ui/WindowKit.h"
#include "tables/MonthlyCardCfg.h"

#include <utility>

namespace game {
namespace {

engine::Task<> SellCard(AdvertisementPresenter::Handler onChoice) {
    const engine::Completion<> closed = ShowWindowAsync<AdMonthCardPresenter>();
    co_await closed;
    if (!onChoice) co_return;
    // The card's validity decides the answer, so closing the card window without buying counts as
    // Cancel.
    onChoice(MonthCardTool::IsMonthCardValid(MonthCardType::AD) ? EAdConfirmType::BuyCard : EAdConfirmType::Cancel);
}

}   // namespace

void AdvertisementPresenter::Open(const std::string& info, Handler onChoice) {
    _onChoice = std::move(onChoice);
    View().SetInfo(info);
}

void AdvertisementPresenter::Choose(EAdConfirmType choice) {
    Close();
    // The handler is moved out before it runs, so it is called at most once for each opening, and
    // it may open this window again.
    if (const Handler onChoice = std::exchange(_onChoice, {})) onChoice(choice);
}

void AdvertisementPresenter::OfferCard() {
    Close();
    // SellCard now owns the handler, and the presenter keeps none.
    Spawn(_life, SellCard(std::exchange(_onChoice, {})));
}

void AdvertisementView::OnCreated() {
    OnClick("ActMain/btn_close", &AdvertisementPresenter::Choose, EAdConfirmType::Cancel);
    OnClick("ActMain/btn_cancel", &AdvertisementPresenter::Choose, EAdConfirmType::Cancel);
    OnClick("ActMain/btn_submit", &AdvertisementPresenter::Choose, EAdConfirmType::WatchAd);
    OnClick("Banner/btn_ad", &AdvertisementPresenter::OfferCard);

    const MonthlyCardCfg& card = MonthCardTool::GetCardCfg(MonthCardType::AD, MonthCardDurationType::Week);
    Part("Banner/btn_ad").SetTitle(PayTool::PriceText(card.PriceId[1]));
}

}   // namespace game
