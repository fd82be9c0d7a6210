#include "features/task/checkin/CheckInNewbieWindow.h"

#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"

namespace game {

void CheckInNewbiePresenter::Open() {
    RefreshView();
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { RefreshView(); }));
}

void CheckInNewbiePresenter::RefreshView() {
    _datas = CheckInStrip::GetItems();
    for (size_t i = 0; i < _datas.size(); ++i) View().SetDay(i, _datas[i]);
}

void CheckInNewbiePresenter::OnClickItem(size_t index) {
    const CheckInItem& item = _datas.at(index);
    if (item.State == CheckInState::CanCheckIn) return OnClickCheckIn();
    if (!item.Rewards.empty()) PopUpTools::ShowPopUp(item.Rewards.front().Id, false);
}

void CheckInNewbiePresenter::OnClickCheckIn() {
    const std::optional<size_t> index = _datas.empty() ? std::nullopt : CheckInStrip::Claim();
    if (!index) return;
    ShowRewardStruct show{.RewardDic = RewardTools::RewardShowList2CommonItemDict(_datas.at(*index).Rewards)};
    Close();
    CheckInStrip::ShowReward(std::move(show));
}

void CheckInNewbieView::OnCreated() {
    CloseOnClick("ActMain/btn_close");
    OnClick("btn_mask", &CheckInNewbiePresenter::OnClickCheckIn);
}

// The two days with a prize have a picture and a text in place of a reward cell.
void CheckInNewbieView::SetDay(size_t index, const CheckInItem& item) {
    auto& day = Part<engine::UiComponent>("ActMain/day" + std::to_string(index + 1));
    day.Get("text_day").SetTitle(Text("CHECK_IN_DAY", index + 1));
    day.GetController("state").SetIndex(int(item.State));
    OnClick(day, &CheckInNewbiePresenter::OnClickItem, index);
    auto* cell = day.Child<engine::UiComponent>("reward");
    if (cell && !item.Rewards.empty()) RewardTools::SetRewardLabel(*cell, item.Rewards.front(), false);
}

}   // namespace game
