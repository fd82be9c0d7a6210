/*
 * Runs a gift whose clock starts when its window is first opened. PlayerDB holds the start time
 * and the bought flag, and GetRemainTime works out the rest from them and the hours in the Global
 * row. Delivery sets the flag and grants the bag without needing a window. The city entry depends
 * on the same data, so it is refreshed after the start, a purchase and a closing.
 */
#include "features/shop/offers/PotatoGiftWindow.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/Graph.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/tools/CommonTools.h"

namespace game {

namespace {

constexpr std::string_view feature = "PotatoGift";

int Hours() { return DataManager::GlobalInt(feature, 0); }
int MoneyId() { return DataManager::GlobalInt(feature, 1); }
int BagId() { return DataManager::GlobalInt(feature, 2); }

PlayerDB& Player() { return GetData<PlayerDB>(); }

}   // namespace

bool PotatoGiftPresenter::HasStarted() { return !Player().PotatoGiftPopTime->empty(); }

int64_t PotatoGiftPresenter::GetRemainTime() {
    if (!HasStarted() || Player().IsPotatoGiftBuy == 1) return -1;
    // With 2 hours and a start 30 minutes ago this gives 7200 - 1800 = 5400. The cast makes the
    // product 64 bits wide.
    return FromDateList(Player().PotatoGiftPopTime) + int64_t(Hours()) * 3600 - CommonTools::GetUtcTimeStamp();
}

bool PotatoGiftPresenter::Delivery(const OrderExtData& extData) {
    // OnMoneyClick writes the template's id as the text. An order whose text differs from its own
    // FuncId is refused before anything changes.
    if (extData.Ext != std::to_string(extData.FuncId)) return false;
    Player().IsPotatoGiftBuy = 1;
    OfferTools::GrantBag(BagId(), TAEvents::NewResChangeReason::PotatoGiftReceive);
    CityEntries::Refresh(feature);
    return true;
}

void PotatoGiftPresenter::Open() {
    if (!HasStarted()) {
        // Set at the first opening only, so opening the window again doesn't extend the offer. It
        // must precede the call of GetRemainTime below, which would return -1 without it.
        Player().PotatoGiftPopTime = ToDateList(CommonTools::GetUtcTimeStamp());
        CityEntries::RefreshAll();
    }
    SoundManager::Ins().PlayEft(SoundNameDefine::ResourcesForSale);
    View().SetRemainTime(GetRemainTime());
}

void PotatoGiftPresenter::OnUpdate(float) {
    if (_second.Tick()) View().SetRemainTime(GetRemainTime());
}

void PotatoGiftPresenter::OnClosed() { CityEntries::Refresh(feature); }

void PotatoGiftPresenter::OnMoneyClick() { PayTool::Pay(MoneyId(), std::to_string(MoneyId()), *this); }

void PotatoGiftView::OnCreated() {
    for (const char* exit : {"btn_mask", "action/btn_close"}) CloseOnLateClick(exit);
    OnClick("action/btn_buy", &PotatoGiftPresenter::OnMoneyClick);
    Part("action/btn_buy").SetTitle(PayTool::PriceText(MoneyId()));
    RewardList::FillFromBag(Part<engine::List>("action/list"), BagId());
    OfferTools::AddStars(Part<engine::Graph>("action/starEffect"));
}

void PotatoGiftView::SetRemainTime(int64_t seconds) {
    engine::UiObject& clock = Part("action/text_content2");
    // Hides the clock at 0 and for the negative values that GetRemainTime can return.
    clock.SetVisible(seconds > 0);
    clock.SetTitle(CommonTools::GetRemainFormatTime(seconds) + Text("Potato_10004"));
}

}   // namespace game
