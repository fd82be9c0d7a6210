#include "features/shop/offers/DailyGiftPackWindow.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/DailyGiftPackData.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/package/UiPackage.h"
#include "features/shop/ADTool.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/log/Debugger.h"
#include "framework/ui/WindowKit.h"
#include "tables/EffectCfg.h"
#include "tables/RechargeAccumulatedCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/UiEffects.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::UiComponent;

namespace {

constexpr std::string_view feature = "DailyGiftPack";
constexpr int rewardsPerGift = 3;
constexpr int stageGlow = 49;    // a row of Effect
constexpr int dailyAdType = 7;   // ad_type_id of the analytics; the other tabs follow

int PlaceOf(DailyGiftPackType tab) { return int(tab) - int(DailyGiftPackType::DailyGiftPack); }

// A video ends later, when the window may be gone.
void TakeUnpaidGift(int giftId) {
    DailyGifts::TakeUnpaidGift(GetRow<ShopGiftPackCfg>(giftId));
    if (auto* window = GetWindow<DailyGiftPackPresenter>()) window->RefreshView();
    CityEntries::Refresh(feature);
}

}   // namespace

void DailyGiftPackPresenter::Open(std::optional<DailyGiftPackType> tab) {
    _currentPart = tab.value_or(DailyGiftPackType::DailyGiftPack);
    View().SetTab(_currentPart, false);
    RefreshView();
}

void DailyGiftPackPresenter::OnUpdate(float) {
    if (!GetIsLoadDone() || !_second.Tick()) return;
    if (std::ranges::any_of(engine::ValuesOf<DailyGiftPackType>(), DailyGifts::IsDue)) RefreshView();
    RefreshTimers();
    if (GetData<DailyGiftPackData>().RewardProgressTimestamp != _shownMonth) RefreshRewardProgressView();
}

void DailyGiftPackPresenter::OnClosed() { CityEntries::Refresh(feature); }

void DailyGiftPackPresenter::OnTabClick(DailyGiftPackType tab) {
    _currentPart = tab;
    View().SetTab(tab, true);
    RefreshView();
    if (tab == DailyGiftPackType::MonthlyGiftPack) return;
    const char* button = tab == DailyGiftPackType::DailyGiftPack ? "ad_click_daily_gift" : "ad_click_weekly_gift";
    Analytics::Track(TAEvents::ButtonClick, TAParams::ButtonClick{button});
}

void DailyGiftPackPresenter::OnClickGift(int giftId) {
    const auto& gift = GetRow<ShopGiftPackCfg>(giftId);
    // Until the reward pop-up covers the list, a second tap could reach it.
    if (GiftPackTool::GetResidueNum(gift) < 1 || GetWindow<RewardPopPresenter>()) return;
    if (DailyGifts::IsFreeNow(gift)) return TakeUnpaidGift(giftId);
    if (DailyGifts::CostsMoney(gift))
        return PayTool::Pay(gift.Price[1], fmt::format("{};{}", gift.Price[1], giftId), *this);
    const int adType = gift.Stall == 1 ? dailyAdType + PlaceOf(_currentPart) : 0;
    ADTool::CheckOrShowAdConfirmDialog(
        Text("R7_AD_Tip1"), [giftId] { TakeUnpaidGift(giftId); }, adType);
}

void DailyGiftPackPresenter::OnStageRewardClick(int index, int rewardId) {
    if (DailyGifts::ClaimStage(index))
        RefreshRewardProgressView();
    else
        PopUpTools::ShowPopUp(rewardId, false);
}

void DailyGiftPackPresenter::RefreshView() {
    DailyGifts::UpdateRefreshTime();
    const std::vector<GiftStruct> gifts = DailyGifts::GetGifts(_currentPart);
    RefreshRedDots(gifts);
    View().SetGifts(gifts);
    RefreshRewardProgressView();
    RefreshTimers();
}

// A red-dot node keeps its first test for the whole run, so the test must look the gift up by its id.
void DailyGiftPackPresenter::RefreshRedDots(const std::vector<GiftStruct>& gifts) {
    RedDotManager& dots = RedDotManager::Ins();
    RedDotNode& root = dots.Register(feature);
    RedDotNode& tabNode = dots.Register(fmt::format("Tag_{}", engine::NameOf(_currentPart)), &root);
    for (const GiftStruct& gift : gifts)
        dots.Register(std::to_string(gift.Id), &tabNode, [id = gift.Id] { return DailyGifts::HasRedDot(id); });
    root.RefreshAll();
    for (const DailyGiftPackType tab : engine::ValuesOf<DailyGiftPackType>())
        View().SetTabRedDot(tab, DailyGifts::ShouldShowRedDot(tab));
}

void DailyGiftPackPresenter::RefreshRewardProgressView() {
    DailyGifts::UpdateRewardProgress();
    const auto& data = GetData<DailyGiftPackData>();
    _shownMonth = data.RewardProgressTimestamp;
    std::vector<RewardShow> rewards;
    std::vector<int> needDays;
    for (const RechargeAccumulatedCfg* stage : DailyGifts::GetStages()) {
        const std::vector<RewardShow> roll = RewardTools::GetRewardsByBagIDNew(stage->Reward);
        if (roll.size() != 1) return Debugger::LogError(LogKey::LC, "阶段奖励类型数量不为1");
        const bool isReached = data.RechargeDay >= stage->NeedDay, isClaimed = int(rewards.size()) < data.RewardCount;
        RewardShow& reward = rewards.emplace_back(roll[0]);
        reward.Selected = reward.ShowMask = isReached && isClaimed;
        reward.RedDot = isReached && !isClaimed;
        needDays.push_back(stage->NeedDay);
    }
    View().SetStages(rewards, needDays, data.RechargeDay);
}

void DailyGiftPackPresenter::RefreshTimers() {
    View().SetTimers(DailyGifts::GetPartRemainTime(_currentPart), DailyGifts::UpdateRewardProgress());
}

void DailyGiftPackView::OnCreated() {
    _resBar.emplace(Part<UiComponent>("ResBar"));
    _resBar->SetShopCallback([this] { Close(); });
    CloseOnClick("button_return");
    for (const DailyGiftPackType tab : engine::ValuesOf<DailyGiftPackType>())
        OnClick(TabButton(tab), &DailyGiftPackPresenter::OnTabClick, tab);
    OfferTools::AddStars(Part<engine::Graph>("starEffect"));
}

void DailyGiftPackView::SetTab(DailyGiftPackType tab, bool isAnimated) {
    Content()->GetController("bg_color").SetIndex(PlaceOf(tab));
    Part<UiComponent>("bg_ani").GetController("bg_color").SetIndex(PlaceOf(tab));
    Part("text_title").SetTitle(Text(fmt::format("ShopGiftPack{}", 2 * PlaceOf(tab) + 1)));
    Part<engine::List>("list_gift").Scroll()->SetY(0);
    OfferTools::MoveHighlight(Part("img_btn_bg"), TabButton(tab), isAnimated);
    for (const DailyGiftPackType each : engine::ValuesOf<DailyGiftPackType>())
        TweenScale(TabButton(each), each == tab ? 1.2f : 1, 0.2f);
}

void DailyGiftPackView::SetTabRedDot(DailyGiftPackType tab, bool isOn) {
    TabButton(tab).GetController("state").SetIndex(isOn);
}

void DailyGiftPackView::SetGifts(const std::vector<GiftStruct>& gifts) {
    auto& list = Part<engine::List>("list_gift");
    list.SetRow([this, gifts](int index, engine::UiObject& item) {
        SetGift(static_cast<UiComponent&>(item), gifts[size_t(index)]);
    });
    list.SetCount(int(gifts.size()));
}

void DailyGiftPackView::SetStages(const std::vector<RewardShow>& rewards, const std::vector<int>& needDays,
                                  int rechargeDay) {
    auto& bar = Part<UiComponent>("progress_bar");
    const float stageWidth = bar.Width() * 2 / 9, count = float(rewards.size());
    bar.Get("bg").SetWidth(stageWidth * count);
    bar.Get("bar").SetWidth(stageWidth * DailyGifts::GetProgress(needDays, rechargeDay));
    Part("text_day").SetTitle(std::to_string(rechargeDay));

    for (engine::UiObject* item : std::exchange(_stageItems, {})) item->Dispose();
    for (size_t i = 0; i < rewards.size(); ++i) {
        auto& item = dynamic_cast<UiComponent&>(bar.Add(engine::UiPackage::Make("DailyGiftPackWin/ProgressItem")));
        _stageItems.push_back(&item);
        item.SetName(fmt::format("stage{}", i));
        item.SetPosition(stageWidth * float(i + 1) - item.Width() / 2, 0);
        item.Get("day").SetTitle(std::to_string(needDays[i]));
        item.GetController("reached").SetIndex(rechargeDay >= needDays[i]);
        RewardTools::SetRewardLabel(item.Get<UiComponent>("reward"), rewards[i], false);
        if (rewards[i].RedDot)
            CommonTools::CreatEffect(item.Get<engine::Graph>("bg_effect"), GetRow<EffectCfg>(stageGlow).Path,
                                     {80, 80, 80});
        OnClick(item, &DailyGiftPackPresenter::OnStageRewardClick, int(i), rewards[i].Id);
    }
}

void DailyGiftPackView::SetTimers(int64_t listSeconds, int64_t stageSeconds) {
    Part("text_countdown_time").SetTitle(CommonTools::GetRemainFormatTime(listSeconds));
    Part("text_countdown_remainder").SetTitle(Text("ShopGiftPack8") + CommonTools::GetRemainFormatTime(stageSeconds));
}

void DailyGiftPackView::SetGift(UiComponent& item, const GiftStruct& gift) {
    enum ButtonState { Unpaid, Paid, SoldOut };
    const ShopGiftPackCfg& row = *gift.Config;
    item.SetName(fmt::format("gift{}", row.Stall));
    item.SetTitle(Text(row.Name));
    item.GetController("state").SetIndex(PlaceOf(DailyGiftPackType(row.Part)));
    item.GetController("reddot").SetIndex(DailyGifts::HasRedDot(gift.Id));
    item.GetController("discount").SetIndex(!row.Discount.empty());
    item.Get("text_num").SetTitle(row.Discount.empty() ? "" : Text(row.Discount));
    item.Get("text_tag").SetTitle(gift.ResidueNum == 0 ? "" : Text("Carnivaltips04", gift.ResidueNum));
    OnClick(item, &DailyGiftPackPresenter::OnClickGift, gift.Id);

    const std::vector<RewardShow> rewards = RewardTools::CommonItemDict2RewardShowList(gift.RwdDic);
    for (size_t i = 0; i < rewardsPerGift; ++i) {
        auto& cell = item.Get<UiComponent>(fmt::format("reward{}", i));
        cell.SetVisible(i < rewards.size());
        if (i >= rewards.size()) continue;
        RewardTools::SetRewardLabel(cell, rewards[i], false);
        cell.SetClick([id = rewards[i].Id](engine::UiEvent& tap) {
            tap.Stop();   // a tap anywhere else on the item buys it
            PopUpTools::ShowPopUp(id, false);
        });
    }

    auto& button = item.Get<UiComponent>("btn_buy");
    const bool costsMoney = DailyGifts::CostsMoney(row);
    button.GetController("state").SetIndex(gift.ResidueNum == 0 ? SoldOut : costsMoney ? Paid : Unpaid);
    if (costsMoney) button.Get("text_num").SetTitle(PayTool::PriceText(row.Price[1]));
    button.Get("ad").SetVisible(!DailyGifts::IsFreeNow(row));
}

UiComponent& DailyGiftPackView::TabButton(DailyGiftPackType tab) const {
    return Part<UiComponent>(fmt::format("btn_gift{}", PlaceOf(tab) + 1));
}

}   // namespace game
