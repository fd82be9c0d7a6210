#pragma once

#include "framework/ui/Window.h"
#include "ui_common/rewards/RewardShow.h"

#include <vector>

namespace game {

class MainLevelRewardView;

// Lists the rewards of a patrol; the caller has granted them. Dormant: patrols use the common reward pop-up.
class MainLevelRewardPresenter final : public PresenterOf<MainLevelRewardView> {
public:
    void Open(std::vector<RewardShow> rewards);
};

class MainLevelRewardView final : public ViewOf<MainLevelRewardPresenter> {
public:
    void SetUIConfig() override { SetConfig("MainLevelReward", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;

    void ShowPatrolReward(const std::vector<RewardShow>& rewards);
};

}   // namespace game
