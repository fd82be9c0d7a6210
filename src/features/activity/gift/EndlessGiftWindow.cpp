#include "features/activity/gift/EndlessGiftWindow.h"

#include "data/analytics/TAEvents.h"
#include "engine/core/Log.h"
#include "features/activity/ActivityParts.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftPrice.h"
#include "features/activity/gift/EndlessGiftTools.h"
#include "features/shop/ADTool.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/ui/WindowKit.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <algorithm>

namespace game {

using engine::UiComponent;

namespace {

constexpr EActivityType activityType = EActivityType::EndlessGift;
constexpr int adTypeId = 14;
constexpr size_t cellsPerTurn = 4;   // one row to the right and one back to the left
constexpr size_t mostRewards = 4;

OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }
EndlessGiftPrice PriceOf(const ShopGiftPackCfg& gift) { return EndlessGiftPrice(gift.Price[0]); }

}   // namespace

bool EndlessGiftPresenter::Delivery(const OrderExtData& extData) {
    const std::vector<int> numbers = PayTool::ReadNumbers(extData.Ext, 1);
    const auto* gift = numbers.empty() ? nullptr : FindRow<ShopGiftPackCfg>(numbers[0]);
    if (gift) GetRewardSuccess(*gift);
    return gift != nullptr;
}

void EndlessGiftPresenter::GetRewardSuccess(const ShopGiftPackCfg& cfg) {
    OfferTools::GrantBag(cfg.Reward, TAEvents::NewResChangeReason::EndlessRewardReceive);
    // A late order may be for a chain that has closed or begun anew, or for a step that was bought again meanwhile. The
    // chain must not advance then.
    if (cfg.Part != Activities().GetActivityInfo(activityType).RoundID || !EndlessGiftTools::CheckCanBuy(cfg.ID, false))
        return;
    EndlessGiftTools::AddGiftEndlessStall();
    GiftPackTool::CountPurchase(cfg);
    if (auto* window = GetWindow<EndlessGiftPresenter>()) window->View().RefreshView();
    Activities().RefreshReddotWithType(activityType);
}

std::vector<GiftStruct> EndlessGiftPresenter::GetGiftCfg(int partId) {
    std::vector<GiftStruct> cells = GiftPackTool::GetGiftCfg(partId, false, true);
    if (cells.size() % cellsPerTurn == 3) cells.emplace_back();
    for (size_t i = 2; i + 1 < cells.size(); i += cellsPerTurn) std::swap(cells[i], cells[i + 1]);
    return cells;
}

void EndlessGiftPresenter::OnOpened() {
    if (!Activities().IsActivityOpen(activityType)) return Close();
    const ActivityInfo info = Activities().GetActivityInfo(activityType);
    View().SetView(GetGiftCfg(info.RoundID), info.Title, info.Des);
}

void EndlessGiftPresenter::OnUpdate(float) {
    ActivityParts::ShowTimeLeft(View().Part<UiComponent>("action"), ActivityParts::SecondsLeft(activityType));
}

void EndlessGiftPresenter::OnClickItem(int giftId) {
    if (!EndlessGiftTools::CheckCanBuy(giftId, true)) return;
    const auto& gift = GetRow<ShopGiftPackCfg>(giftId);
    switch (PriceOf(gift)) {
        case EndlessGiftPrice::Ad:
            return ADTool::CheckOrShowAdConfirmDialog(
                Text("R7_AD_Tip1"),
                [&gift] {
                    if (EndlessGiftTools::CheckCanBuy(gift.ID, false)) GetRewardSuccess(gift);
                },
                adTypeId);
        case EndlessGiftPrice::Money:
            return PayTool::Pay(gift.Price[1], std::to_string(giftId), *this);
        case EndlessGiftPrice::Free:
            return GetRewardSuccess(gift);
    }
}

void EndlessGiftView::SetUIConfig() {
    SetConfig(ActivityParts::PackageOf(activityType, "ActiveEndlessGiftWin"), UILayer::PopWin, CacheTime::Once);
}

void EndlessGiftView::OnCreated() {
    CloseOnClick("action/btn_close");
    Part<engine::List>("action/list").SetRow([this](int index, engine::UiObject& cell) {
        RenderListItem(index, static_cast<UiComponent&>(cell));
    });
}

void EndlessGiftView::SetView(std::vector<GiftStruct> data, std::string_view titleKey, std::string_view desKey) {
    auto& action = Part<UiComponent>("action");
    ActivityParts::SetTitleVar(action, "text_title", titleKey);
    ActivityParts::SetTitleVar(action, "text_des", desKey);
    _data = std::move(data);
    RefreshView();
}

void EndlessGiftView::RefreshView() {
    _curStall = EndlessGiftTools::GetGiftEndlessStall();
    auto& list = Part<engine::List>("action/list");
    list.SetCount(int(_data.size()));
    if (!_data.empty()) list.ScrollTo(std::min(list.Count() - 1, _curStall), Presenter().GetIsLoadDone());
}

void EndlessGiftView::RenderListItem(int index, UiComponent& cell) {
    const GiftStruct& gift = _data[size_t(index)];
    // Unlike a hidden cell, a transparent one keeps its place in the list.
    cell.SetAlpha(gift.Config ? 1 : 0);
    cell.SetTouchable(gift.Config != nullptr);
    if (!gift.Config) return;
    RenderRewards(gift, cell);
    RenderButton(*gift.Config, cell.Get<UiComponent>("btn"));
    cell.GetController("arrow").SetPage(ArrowOf(index));
    cell.GetController("current").SetIndex(gift.Config->Stall == _curStall);

    const bool isDecorated = Content()->GetController("decorated").Index() == 1;
    for (const auto& [name, place] : {std::pair("dec1", 1), {"dec2", 2}, {"dec3", 5}})
        cell.Get(name).SetVisible(isDecorated && index == place);
}

void EndlessGiftView::RenderRewards(const GiftStruct& gift, UiComponent& cell) {
    if (gift.RwdDic.size() > mostRewards)
        engine::Log(engine::LogLevel::Error, "the bag ", gift.Config->Reward, " holds more than a gift can show");
    const size_t count = std::min(gift.RwdDic.size(), mostRewards);
    cell.GetController("rewardNum").SetIndex(int(count) - 1);
    auto reward = gift.RwdDic.begin();
    for (size_t i = 0; i < count; ++i, ++reward) {
        RewardShow show = RewardTools::GetRewardShowById(reward->Key, reward->Value);
        show.ShowMask = gift.Config->Stall < _curStall;
        RewardTools::SetRewardLabel(cell.Get<UiComponent>(fmt::format("reward{}", i)), show, true);
    }
}

void EndlessGiftView::RenderButton(const ShopGiftPackCfg& gift, UiComponent& button) {
    constexpr int takenPage = 3;   // after the kinds of price
    const EndlessGiftPrice price = PriceOf(gift);
    const bool isTaken = gift.Stall < _curStall;
    if (price == EndlessGiftPrice::Money) button.Get("text_price").SetTitle(PayTool::PriceText(gift.Price[1]));
    button.GetController("state").SetIndex(isTaken ? takenPage : int(price));
    button.GetController("reddot").SetIndex(gift.Stall == _curStall && CostsNoMoney(price));
    button.Get("lock").SetVisible(gift.Stall > _curStall);
    button.SetGreyed(isTaken);
    OnClick(button, &EndlessGiftPresenter::OnClickItem, gift.ID);
}

const char* EndlessGiftView::ArrowOf(int index) const {
    constexpr const char* arrows[cellsPerTurn] = {"right", "down", "down", "left"};
    const size_t count = _data.size();
    const bool endsOnTheLeft = count % cellsPerTurn == 0 && _data[count - 2].Config;
    return size_t(index) == count - (endsOnTheLeft ? 2 : 1) ? "none" : arrows[size_t(index) % cellsPerTurn];
}

}   // namespace game
