#include "features/shop/AdvertisementWindow.h"

#include "features/shop/MonthCardTool.h"
#include "framework/ui/WindowKit.h"
#include "tables/MoneyTemplateCfg.h"
#include "tables/MonthlyCardCfg.h"

#include <utility>

namespace game {
namespace {

constexpr std::string_view cardWindow = "AdMonthCard";
constexpr int adFreeWeek = 1;

const MoneyTemplateCfg* FindCardPrice() {
    const auto* card = AllRows<MonthlyCardCfg>().Find(adFreeWeek);
    return card ? FindRow<MoneyTemplateCfg>(card->PriceId[1]) : nullptr;
}

engine::Task<> SellCard(AdvertisementPresenter::Handler onChoice) {
    const engine::Completion<> closed = ZaveDedi::UIMgr().ShowWindowAsyncWithName(cardWindow);
    co_await closed;
    if (!onChoice) co_return;
    onChoice(MonthCardTool::IsMonthCardValid(MonthCardType::AD) ? EAdConfirmType::BuyCard : EAdConfirmType::Cancel);
}

}   // namespace

void AdvertisementPresenter::Open(const std::string& info, Handler onChoice) {
    _onChoice = std::move(onChoice);
    View().SetInfo(info);
}

void AdvertisementPresenter::Choose(EAdConfirmType choice) {
    Close();
    if (const Handler onChoice = std::exchange(_onChoice, {})) onChoice(choice);
}

void AdvertisementPresenter::OfferCard() {
    Close();
    Spawn(_life, SellCard(std::exchange(_onChoice, {})));
}

void AdvertisementView::OnCreated() {
    OnClick("ActMain/btn_close", &AdvertisementPresenter::Choose, EAdConfirmType::Cancel);
    OnClick("ActMain/btn_cancel", &AdvertisementPresenter::Choose, EAdConfirmType::Cancel);
    OnClick("ActMain/btn_submit", &AdvertisementPresenter::Choose, EAdConfirmType::WatchAd);
    OnClick("Banner/btn_ad", &AdvertisementPresenter::OfferCard);

    const MoneyTemplateCfg* price = FindCardPrice();
    Part("Banner").SetVisible(price != nullptr);
    if (price) Part("Banner/btn_ad").SetTitle(engine::Format("${0:F2}", price->Price));
}

}   // namespace game
