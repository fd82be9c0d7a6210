#include "features/shop/offers/FundWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "engine/ui/control/Graph.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;

namespace {

struct PaidColumn {
    FundLevel Level;
    const char *Button, *BoughtText, *Floor;
};
constexpr PaidColumn paidColumns[] = {{FundLevel::FundBase, "btn_second", "text_second", "floorBg02"},
                                      {FundLevel::FundPremium, "btn_third", "text_third", "floorBg03"}};

constexpr int levelsPerRow = 3;   // of the line beside the milestones

}   // namespace

void FundPresenter::Open() {
    _curType = PlayerManager::Ins().GetOpenFundViewType();
    RefreshView(true);
    View().MoveHighlight(_curType, false);
}

void FundPresenter::OnClosed() { CityEntries::Refresh("Fund"); }

void FundPresenter::SwitchType(int type) {
    if (type == _curType) return;
    _curType = type;
    RefreshView(true);
    View().MoveHighlight(type, true);
    View().Content()->GetTransition("open").Play();
}

void FundPresenter::Buy(FundLevel level) {
    _buyLightType = level;
    const int priceId = FundTools::GetFundPriceId(_curType, level);
    PayTool::Pay(priceId, std::to_string(priceId), *this);
}

void FundPresenter::OnRewardClick(int index, FundLevel level, engine::Vector2 place) {
    const SeasonPassItem item = FundTools::GetMilestones(_curType).at(size_t(index)).AllItem[size_t(level)];
    if (item.State() == SeasonPassState::Lock) SimTools::ShowStringTipHud(item.IsFuncLock ? "fund_tag2" : "fund_tag3");
    if (!item.CanReceive()) return;
    PlayerManager::Ins().ReceiveFundReward(_curType, item.Lv, int(level));
    const ItemsStruct& reward = item.Reward.front();
    SimDataManager::Ins().ChangeResItemNum(reward.Id, reward.Num, TAEvents::NewResChangeReason::FundReceive,
                                           {.FlyFrom = place, .IsShowSeniorReward = true});
    RefreshView(false);
}

void FundPresenter::OnPaySuccess(const OrderExtData&) {
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    RefreshView(false);
    View().ShowBuyLight(_buyLightType);
}

void FundPresenter::RefreshView(bool scrolls) {
    View().RefreshView(_curType, FundTools::GetMilestones(_curType));
    if (scrolls) View().ScrollToFocus();
}

void FundView::OnCreated() {
    _resBar.emplace(Part<UiComponent>("ResBar"));
    _resBar->SetShopCallback([this] { Close(); });
    CloseOnClick("btn_return");
    for (const PaidColumn& column : paidColumns) OnClick(column.Button, &FundPresenter::Buy, column.Level);
    Part<List>("list").SetRow(
        [this](int index, engine::UiObject& item) { FillMilestone(index, static_cast<UiComponent&>(item)); });
    OfferTools::AddStars(Part<engine::Graph>("starEffect"));
}

void FundView::RefreshView(int type, PassRows::Levels milestones) {
    Part("text_title").SetTitle(Text(fmt::format("fund_details_title{}", type)));
    Part("text_des").SetTitle(Text(fmt::format("fund_details_des{}", type)));
    Part("bg").SetIcon(PathDF::FundWin + fmt::format("fund_bg{}", type));
    for (const PaidColumn& column : paidColumns) {
        const bool isBought = PlayerManager::Ins().CheckFundBuy(type, int(column.Level));
        Part(column.Button).SetTitle(PayTool::PriceText(FundTools::GetFundPriceId(type, column.Level)));
        Part(column.Button).SetVisible(!isBought);
        Part(column.BoughtText).SetVisible(isBought);
    }
    _data = std::move(milestones);
    Part<List>("list").SetCount(int(_data.size()));
    FillTabs(type);
}

void FundView::ScrollToFocus() {
    Part<List>("list").ScrollTo(PassRows::GetFocusIndex(_data, FundTools::GetCurPassLv()), false, true);
}

void FundView::MoveHighlight(int type, bool isAnimated) {
    auto& tabs = Part<List>("btn_list");
    tabs.Settle();
    OfferTools::MoveHighlight(Part("img_btn_bg"), tabs.Get(fmt::format("tab{}", type)), isAnimated);
}

void FundView::ShowBuyLight(FundLevel level) {
    auto& light = Part<UiComponent>("light");
    light.SetX(Part(std::ranges::find(paidColumns, level, &PaidColumn::Level)->Floor).X());
    light.GetController("column").SetIndex(level == FundLevel::FundPremium);
    light.SetVisible(true);
    light.GetTransition("light").Play([&light] { light.SetVisible(false); });
}

void FundView::FillMilestone(int index, UiComponent& item) {
    const SeasonPassStruct& milestone = _data[size_t(index)];
    item.SetName(fmt::format("level{}", milestone.Lv));
    PassRows::FillLevel(item, _data, index, FundTools::GetCurPassLv(), 1, levelsPerRow);
    for (const SeasonPassItem& column : milestone.AllItem) {
        auto& cell = item.Get<UiComponent>(fmt::format("btn_{}", column.Track));
        PassRows::FillCell(cell, column, column.Reward.front());
        OnClick(cell, [this, index, level = FundLevel(column.Track), &cell] {
            Presenter().OnRewardClick(index, level, CommonTools::GetGObjCenter(cell));
        });
    }
}

void FundView::FillTabs(int selectedType) {
    auto& tabs = Part<List>("btn_list");
    const std::vector<int> types = FundTools::GetUnlockConfigType();
    tabs.SetCount(int(types.size()));
    for (int index = 0; const int type : types) {
        auto& tab = static_cast<UiComponent&>(*tabs.ItemAt(index++));
        tab.SetName(fmt::format("tab{}", type));
        tab.SetTitle(Text(fmt::format("fund_details_title{}", type)));
        tab.SetIcon(PathDF::FundWin + fmt::format("FundIcon{}", type));
        tab.GetController("selected").SetIndex(type == selectedType);
        tab.GetController("state").SetIndex(int(PlayerManager::Ins().CheckFundBtnState(type)));
        OnClick(tab, &FundPresenter::SwitchType, type);
    }
}

}   // namespace game
