#include "features/level/idle/MainLevelRewardWindow.h"

#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"

namespace game {

void MainLevelRewardPresenter::Open(std::vector<RewardShow> rewards) {
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    RewardTools::RewardShowSortBySortId(rewards);
    View().ShowPatrolReward(rewards);
}

void MainLevelRewardView::OnCreated() {
    for (const char* button : {"act/btn_confirm", "act/btn_close"}) CloseOnLateClick(button);
}

void MainLevelRewardView::ShowPatrolReward(const std::vector<RewardShow>& rewards) {
    auto& list = Part<engine::List>("act/list_reward");
    list.ReturnAll();
    for (const RewardShow& reward : rewards) {
        engine::UiComponent& cell = list.TakeItem();
        RewardTools::SetRewardLabel(cell, reward, false);
        OnLateClick(cell, [id = reward.Id] { PopUpTools::ShowPopUp(id, false); });
    }
}

}   // namespace game
