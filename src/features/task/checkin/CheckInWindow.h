#pragma once

#include "features/task/checkin/CheckInStrip.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class CheckInView;

// The daily check-in: six days with one reward each, and a seventh with several.
class CheckInPresenter final : public PresenterOf<CheckInView> {
public:
    static bool CheckPop();   // whether the pop-up queue opens it

    void Open();
    void RefreshView();
    void OnClickCheckIn();
    void OnClickItem(size_t index);
    void OnClickReward(size_t index, int rewardId);

private:
    std::vector<CheckInItem> _datas;
};

class CheckInView final : public ViewOf<CheckInPresenter> {
public:
    void SetUIConfig() override { SetConfig("CheckInWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetCheckInDatas(const std::vector<CheckInItem>& datas);
    void SetSubmitBtnState(bool canClaim);
    // The middle of each reward that a day shows, in units of the UI's root.
    std::vector<engine::Vector2> GetRewardPos(size_t index) const;

private:
    void SetDay(engine::UiComponent& slot, size_t index, CheckInState state);
    void SetReward(engine::UiComponent& cell, size_t index, CheckInState state, RewardShow reward);

    engine::List* _sixDayList = nullptr;
    engine::UiComponent* _lastDayCom = nullptr;
    engine::List* _lastDayRewardList = nullptr;
};

}   // namespace game
