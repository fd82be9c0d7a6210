/*
 * Sells one pushed pack: the window shows its rewards, price and countdown, and the delivery hands
 * over what was paid for. GiftPackPushManager owns the offer; the presenter asks it for the
 * remaining time and tells it when the offer ends, as bought in Delivery or as expired in OnTick.
 * Delivery is static and works from the order's text alone, so it needs no open window. Open must
 * come before a click or a payment, which read _pack.
 */
#include "features/shop/offers/GiftPackPushWindow.h"

#include "data/analytics/TAEvents.h"
#include "engine/ui/control/Graph.h"
#include "features/shop/offers/GiftPackPushManager.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/ui/WindowKit.h"
#include "tables/TimeGiftPackCfg.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

#include <utility>

namespace game {

// Returns false and grants nothing when the text holds no number or no pack has that id.
bool GiftPackPushPresenter::Delivery(const OrderExtData& extData) {
    const std::vector<int> fields = PayTool::ReadNumbers(extData.Ext, 1);
    const auto* pack = fields.empty() ? nullptr : AllRows<TimeGiftPackCfg>().Find(fields[0]);
    if (!pack) return false;
    GiftPackPushManager::Ins().OnGiftPackInvalid(pack->ID, GiftPackEnd::Bought);
    OfferTools::GrantBag(pack->Award, TAEvents::NewResChangeReason::GiftPushReceive);
    return true;
}

void GiftPackPushPresenter::Open(int packId) {
    _pack = &GetRow<TimeGiftPackCfg>(packId);
    // OnTick clamps its value to 0 or more, so -1 always differs from it and a new pack's first
    // tick is handled in full, even if its time is already up.
    _shownSeconds = -1;
    SoundManager::Ins().PlayEft(SoundNameDefine::ResourcesForSale);
    View().SetPack(*_pack);
    View().SetRemainTime(GiftPackPushManager::Ins().GetRemainSeconds(packId));
}

void GiftPackPushPresenter::OnUpdate(float) {
    if (GetIsLoadDone() && _pack) OnTick();
}

void GiftPackPushPresenter::OnPurchaseBtnClick() { PayTool::Pay(_pack->RechargeId, std::to_string(_pack->ID), *this); }

// By now the window may show another pack.
void GiftPackPushPresenter::OnPaySuccess(const OrderExtData& extData) {
    if (extData.Ext == std::to_string(_pack->ID)) Close();
}

void GiftPackPushPresenter::OnTick() {
    GiftPackPushManager& packs = GiftPackPushManager::Ins();
    const int64_t seconds = std::max<int64_t>(0, packs.GetRemainSeconds(_pack->ID));
    // Goes on only when the second has changed: readings of 5, 5 and 4 set the label twice.
    if (std::exchange(_shownSeconds, seconds) == seconds) return;
    View().SetRemainTime(seconds);
    if (seconds > 0) return;
    // An open time of 0 means the offer has ended already, for instance by a purchase, so it isn't
    // ended again as expired.
    if (packs.GetPushPackOpenTime(_pack->ID) != 0) packs.OnGiftPackInvalid(_pack->ID, GiftPackEnd::Expired);
    Close();
}

void GiftPackPushView::OnCreated() {
    CloseOnClick("btn_mask");
    CloseOnClick("ActMain/btn_close");
    OnClick("ActMain/btn_buy", &GiftPackPushPresenter::OnPurchaseBtnClick);
    OfferTools::AddStars(Part<engine::Graph>("ActMain/starEffect"));
}

void GiftPackPushView::SetPack(const TimeGiftPackCfg& pack) {
    Part("ActMain/title").SetTitle(Text(pack.Name));
    Part("ActMain/bg").SetIcon(PathDF::GiftPackPushWin + pack.Picture[0]);
    Part("ActMain/sub_script").SetTitle(Text(pack.IncomeText));
    Part("ActMain/btn_buy").SetTitle(PayTool::PriceText(pack.RechargeId));

    auto& list = Part<engine::List>("ActMain/list_rewards");
    // The same window can be given another pack, so the cells of the last one must go first.
    list.ReturnAll();
    for (const RewardShow& reward : RewardTools::GetRewardsByBagIDNew(pack.Award)) {
        auto& cell = list.TakeItem();
        cell.Get("light").SetIcon(PathDF::GiftPackPushWin + pack.Picture[1]);
        cell.SetIcon(reward.Icon);
        cell.SetTitle("x" + CommonTools::FormatNum(reward.Number));
        OnClick(cell, [id = reward.Id] { PopUpTools::ShowPopUp(id, false); });
    }
    // One fewer than the rewards: 4 give 3, and an empty bag gives 0 instead of -1.
    Part<engine::List>("ActMain/list_plus").SetCount(std::max(0, list.Count() - 1));
}

void GiftPackPushView::SetRemainTime(int64_t seconds) {
    Part("ActMain/text_countdown").SetTitle(CommonTools::GetRemainFormatTime(seconds));
}

}   // namespace game
