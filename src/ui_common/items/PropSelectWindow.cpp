#include "ui_common/items/PropSelectWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/core/task/Wait.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

namespace game {

namespace {

// One group of rewards for each bag of the pack.
std::vector<Prop> OfferOf(int itemId) {
    std::vector<Prop> props;
    const auto* pack = FindRow<ItemsCfg>(itemId);
    if (!pack) return props;
    for (const int bagId : pack->TypePar) {
        RewardMap rewards;
        DropBag::Of(bagId).Roll(rewards);
        for (const auto& [id, count] : rewards) props.push_back({.Id = id, .Num = count});
    }
    return props;
}

void FillPack(engine::UiComponent& panel, int itemId) {
    const RewardShow pack = RewardTools::GetRewardShowById(itemId, 0);
    RewardTools::SetRewardLabel(panel.Get<engine::UiComponent>("main"), pack, false);
    panel.Get("title_top").SetTitle(pack.Name);
}

void FillReward(engine::UiComponent& row, const Prop& prop) {
    RewardTools::SetRewardLabel(row.Get<engine::UiComponent>("item"), RewardTools::GetRewardShowById(prop.Id, prop.Num),
                                true);
}

}   // namespace

void PropSelectInfoPresenter::Open(int itemId, std::optional<bool> isFromBag) {
    _itemId = itemId;
    View().SetView(itemId, OfferOf(itemId), isFromBag.value_or(false));
}

void PropSelectInfoPresenter::OnSubmitBtnClick() {
    Close();
    ShowWindow<PropSelectPresenter>(_itemId);
}

void PropSelectInfoView::OnCreated() {
    CloseOnClick("action/btn_close");
    OnClick("action/btn_submit", &PropSelectInfoPresenter::OnSubmitBtnClick);
}

void PropSelectInfoView::SetView(int itemId, const std::vector<Prop>& props, bool isFromBag) {
    auto& action = Part<engine::UiComponent>("action");
    FillPack(action, itemId);
    action.Get("btn_submit").SetVisible(isFromBag);
    auto& list = action.Get<engine::List>("list_item");
    list.SetRow([props](int index, engine::UiObject& row) {
        FillReward(dynamic_cast<engine::UiComponent&>(row), props[size_t(index)]);
    });
    list.SetCount(int(props.size()));
}

void PropSelectPresenter::Open(int itemId) {
    _itemId = itemId;
    _props = OfferOf(_itemId);
    RefreshView();
}

int PropSelectPresenter::CalcNeedNum() const {
    return std::accumulate(_props.begin(), _props.end(), 0,
                           [](int sum, const Prop& prop) { return sum + prop.SelectNum; });
}

void PropSelectPresenter::OnPlusBtnClick(int index) {
    if (CalcNeedNum() + 1 > SimDataManager::Ins().GetResItemNum(_itemId)) return;
    ++_props[size_t(index)].SelectNum;
    RefreshView();
}

void PropSelectPresenter::OnMinusBtnClick(int index) {
    if (_props[size_t(index)].SelectNum < 1) return;
    --_props[size_t(index)].SelectNum;
    RefreshView();
}

void PropSelectPresenter::OnSubmitBtnClick() {
    const int chosen = CalcNeedNum();
    if (chosen < 1 ||
        !SimDataManager::Ins().TrySpend(_itemId, chosen, TAEvents::NewResChangeReason::PropExchangeConsume))
        return;

    std::vector<RewardShow> shown;
    for (const Prop& prop : _props) {
        if (prop.Num * prop.SelectNum == 0) continue;
        RewardMap rewards{{prop.Id, prop.Num * prop.SelectNum}};
        RewardTools::CalRandomItems(rewards);
        for (RewardShow& show : RewardTools::CommonItemDict2RewardShowList(rewards)) shown.push_back(std::move(show));
        RewardTools::ReceiveCommonItemDict(rewards, TAEvents::NewResChangeReason::PropExchangeReceive);
    }
    ShowWindow<RewardPopPresenter>(shown);
    Close();
}

void PropSelectPresenter::RefreshView() {
    View().SetView(_itemId, _props, CalcNeedNum(), SimDataManager::Ins().GetResItemNum(_itemId));
}

void PropSelectView::OnCreated() {
    CloseOnClick("action/btn_close");
    OnClick("action/btn_submit", &PropSelectPresenter::OnSubmitBtnClick);
}

void PropSelectView::SetView(int itemId, const std::vector<Prop>& props, int chosen, int held) {
    auto& action = Part<engine::UiComponent>("action");
    FillPack(action, itemId);
    action.Get("text_num").SetTitle(fmt::format("{}/{}", chosen, held));
    auto& list = action.Get<engine::List>("list_item");
    list.SetRow([this, props](int index, engine::UiObject& object) {
        auto& row = dynamic_cast<engine::UiComponent&>(object);
        FillReward(row, props[size_t(index)]);
        row.Get("num").SetTitle(std::to_string(props[size_t(index)].SelectNum));
        OnClick(row.Get("minus"), &PropSelectPresenter::OnMinusBtnClick, index);
        OnClick(row.Get("plus"), &PropSelectPresenter::OnPlusBtnClick, index);
    });
    list.SetCount(int(props.size()));
    constexpr int mostRows = 4;
    const float rowsHeight = float(std::clamp(list.Count(), 1, mostRows)) * (list.ItemSize().y + 10);
    CommonTools::SetHeightAroundMiddle(action, action.Height() - list.Height() + rowsHeight);
}

}   // namespace game
