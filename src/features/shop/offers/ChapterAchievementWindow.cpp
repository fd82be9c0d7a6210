#include "features/shop/offers/ChapterAchievementWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/Graph.h"
#include "features/shop/GiftPackTool.h"
#include "features/shop/market/ShopPopWindow.h"
#include "features/shop/market/ShopPurchases.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/MoneyTemplateCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

namespace game {

namespace {

constexpr std::string_view reason = TAEvents::NewResChangeReason::ChapterAchievementReceive;

}   // namespace

void ChapterAchievementPresenter::GetReward(const ShopGiftPackCfg& gift) {
    OfferTools::GrantBag(gift.Reward, reason);
    GiftPackTool::CountPurchase(gift);
}

bool ChapterAchievementPresenter::Delivery(const OrderExtData& extData) {
    const std::vector<int> fields = PayTool::ReadNumbers(extData.Ext, 2);
    const auto* gift = fields.empty() ? nullptr : AllRows<ShopGiftPackCfg>().Find(fields[1]);
    if (gift) GetReward(*gift);
    return gift != nullptr;
}

void ChapterAchievementPresenter::Open(std::optional<int> giftId) {
    _cfg = giftId ? &GetRow<ShopGiftPackCfg>(*giftId) : nullptr;
    if (!_cfg) return;
    View().SetView(*_cfg);
    GetData<PlayerDB>().ChapterAchievement.Edit().push_back(*giftId);
}

void ChapterAchievementPresenter::Buy() {
    if (!_cfg || _cfg->Price[0] == ShopPurchases::NotForSale) return;
    if (_cfg->Price[0] < ShopPurchases::NotForSale) return PayWithMoney();
    if (ShopPurchases::BuyChapterGift(*_cfg, reason)) Close();
}

void ChapterAchievementPresenter::OnRewardedVideoAdRewarded(const std::string&, const std::string&, int, bool) {
    if (_cfg) GetReward(*_cfg);
    Close();
}

// The good's ForPart decides who delivers it, so the order's text must be in that seller's form.
void ChapterAchievementPresenter::PayWithMoney() {
    const int moneyId = _cfg->Price[1];
    const bool isOurs = GetRow<MoneyTemplateCfg>(moneyId).ForPart == GameConfig::Purchase::Type::ChapterAchievement;
    PayTool::Pay(moneyId, isOurs ? fmt::format("{};{}", moneyId, _cfg->ID) : ShopPurchases::ExtOf(*_cfg), *this);
}

void ChapterAchievementView::OnCreated() {
    for (const char* exit : {"btn_mask", "com_act/btn_close"}) OnClick(exit, [this] { HideWin(); });
    OnClick("com_act/btn_buy", &ChapterAchievementPresenter::Buy);
    OfferTools::AddStars(Part<engine::Graph>("com_act/starEffect"));
}

void ChapterAchievementView::SetView(const ShopGiftPackCfg& gift) {
    auto& panel = Part<engine::UiComponent>("com_act");
    panel.Get("text_title").SetTitle(Text(gift.Name));
    panel.Get("loader_gift").SetIcon(PathDF::ShopWin + gift.Bg);
    panel.Get("text_title_discount")
        .SetTitle(fmt::format("[size=64]{}[/size]\n{}", Text(gift.Discount), Text("chapter_gift_value")));
    RewardList::FillFromBag(panel.Get<engine::List>("reward_list"), gift.Reward);
    SetGiftPrice(panel.Get<engine::UiComponent>("btn_buy"), panel.Get("btn_buy/title_old"), gift);
}

void ChapterAchievementView::HideWin() {
    if (!IsOpeningFinished() || !IsTouchable()) return;
    const auto* bar = GetWindow<MainTagPresenter>();
    if (!bar || !GetWindow<CityPresenter>()) return Close();
    const engine::UiObject& shop = *bar->View().GetObjectWithName("Btn_Shop");
    Spawn(_openLife, OfferTools::CloseInto(this, &Part("com_act"), CommonTools::GetGObjCenter(shop)));
}

}   // namespace game
