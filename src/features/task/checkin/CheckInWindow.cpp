#include "features/task/checkin/CheckInWindow.h"

#include "engine/ui/control/Graph.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"
#include "ui_common/tools/UiPlaces.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <optional>

namespace game {

using engine::UiComponent;

namespace {

constexpr size_t lastDay = CheckInStrip::Days - 1;

}   // namespace

bool CheckInPresenter::CheckPop() {
    return SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::CheckIn7) && CheckInStrip::CanCheckIn();
}

void CheckInPresenter::Open() {
    RefreshView();
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { RefreshView(); }));
}

void CheckInPresenter::RefreshView() {
    _datas = CheckInStrip::GetItems();
    View().SetCheckInDatas(_datas);
    View().SetSubmitBtnState(CheckInStrip::CanCheckIn());
}

void CheckInPresenter::OnClickCheckIn() {
    const std::optional<size_t> index = _datas.empty() ? std::nullopt : CheckInStrip::Claim();
    if (!index) return;
    ShowRewardStruct show{.Type = SimTools::GetShowRewardType(View().PackageName(), "btn_submit"),
                          .PosList = View().GetRewardPos(*index),
                          .IsUpSpring = true};
    // Not rolled again, so that the player gets what the day showed.
    const std::vector<RewardShow>& rewards = _datas.at(*index).Rewards;
    for (size_t i = 0; i < std::min(show.PosList.size(), rewards.size()); ++i)
        AddIntDic(show.RewardDic, rewards[i].Id, rewards[i].Number);
    Close();
    CheckInStrip::ShowReward(std::move(show));
}

void CheckInPresenter::OnClickItem(size_t index) {
    if (index < _datas.size() && _datas[index].State == CheckInState::CanCheckIn) OnClickCheckIn();
}

void CheckInPresenter::OnClickReward(size_t index, int rewardId) {
    if (_datas[index].State != CheckInState::CanCheckIn) PopUpTools::ShowPopUp(rewardId, false);
}

void CheckInView::OnCreated() {
    _sixDayList = &Part<engine::List>("ActMain/list_checkin");
    _lastDayCom = &Part<UiComponent>("ActMain/label_last_checkin");
    _lastDayRewardList = &_lastDayCom->Get<engine::List>("list_reward");
    CloseOnLateClick("ActMain/btn_close");
    OnLateClick("ActMain/btn_submit", &CheckInPresenter::OnClickCheckIn);
    OnLateClick("btn_mask", &CheckInPresenter::OnClickCheckIn);
    OnLateClick(*_lastDayCom, &CheckInPresenter::OnClickItem, lastDay);
}

void CheckInView::SetCheckInDatas(const std::vector<CheckInItem>& datas) {
    _sixDayList->ReturnAll();
    _lastDayRewardList->ReturnAll();
    _lastDayCom->SetVisible(!datas.empty());
    if (datas.empty()) return;
    for (size_t i = 0; i < lastDay; ++i) {
        UiComponent& slot = _sixDayList->TakeItem();
        SetDay(slot, i, datas[i].State);
        OnClick(slot, &CheckInPresenter::OnClickItem, i);
        if (!datas[i].Rewards.empty()) SetReward(slot.Get<UiComponent>("prop"), i, datas[i].State, datas[i].Rewards[0]);
    }
    SetDay(*_lastDayCom, lastDay, datas[lastDay].State);
    for (const RewardShow& reward : datas[lastDay].Rewards)
        SetReward(_lastDayRewardList->TakeItem(), lastDay, datas[lastDay].State, reward);
}

void CheckInView::SetSubmitBtnState(bool canClaim) {
    engine::UiObject& button = Part("ActMain/btn_submit");
    button.SetTitle(Text(canClaim ? "CHECK_IN_CHECK" : "CHECK_IN_CHECKED"));
    button.SetGreyed(!canClaim);
}

std::vector<engine::Vector2> CheckInView::GetRewardPos(size_t index) const {
    if (index < lastDay) return {CommonTools::GetGObjCenter(*_sixDayList->ItemAt(int(index)))};
    std::vector<engine::Vector2> positions;
    for (int i = 0; i < _lastDayRewardList->Count(); ++i)
        positions.push_back(CommonTools::GetGObjCenter(*_lastDayRewardList->ItemAt(i)));
    return positions;
}

void CheckInView::SetDay(UiComponent& slot, size_t index, CheckInState state) {
    slot.Get("text_day").SetTitle(Text("CHECK_IN_DAY", index + 1));
    slot.GetController("state").SetIndex(int(state));
    if (state == CheckInState::CanCheckIn)
        CommonTools::CreatEffect(slot.Get<engine::Graph>("effect"), CommonTools::EffectPath("City/eff_guangshu"),
                                 {60, 60, 60});
}

void CheckInView::SetReward(UiComponent& cell, size_t index, CheckInState state, RewardShow reward) {
    reward.ShowMask = state == CheckInState::CheckIn;
    RewardTools::SetRewardLabel(cell, reward, false);
    OnLateClick(cell, &CheckInPresenter::OnClickReward, index, reward.Id);
}

}   // namespace game
