#include "ui_common/profile/ProsperityUpgradeWindow.h"

#include "data/analytics/TAEvents.h"
#include "framework/ui/WindowKit.h"
#include "tables/PlayerExpCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"

namespace game {

void PayLevels(int oldLevel, int newLevel, bool isShown) {
    RewardMap rewards;
    for (int level = oldLevel + 1; level <= newLevel; ++level) {
        const auto* row = FindRow<PlayerExpCfg>(level);
        if (!row) continue;
        for (const auto& reward : row->Reward) AddIntDic(rewards, reward[0], reward[1]);
    }
    RewardTools::ReceiveCommonItemDict(rewards, TAEvents::NewResChangeReason::ProsperityUpgrade);
    if (!isShown) return;
    ShowWindow<ProsperityUpgradePresenter>(newLevel, rewards);
    for (const int id : rewards.Keys()) ShowSeniorRewardTool::ShowSeniorReward(id);
}

void ProsperityUpgradePresenter::Open(int level, const RewardMap& rewards) {
    View().SetView(level, rewards);
    _isWaiting = true;
}

void ProsperityUpgradePresenter::OnUpdate(float) {
    if (!_isWaiting || GetWindow<RewardPopPresenter>() || GetWindow<SeniorRewardPresenter>()) return;
    _isWaiting = false;
    View().Celebrate();
    SoundManager::Ins().PlayEft(SoundNameDefine::CityLevelUp);
}

void ProsperityUpgradePresenter::OnClosed() { CityEntries::RefreshAll(); }

void ProsperityUpgradeView::OnCreated() { CloseOnLateClick("btn_mask"); }

void ProsperityUpgradeView::SetView(int level, const RewardMap& rewards) {
    auto& panel = Part<engine::UiComponent>("ActMain");
    panel.Get("text_title").SetTitle(Text("PROSPERITY_LEVEL_UP_SUCCESS", level));
    panel.Get("text_level").SetTitle(std::to_string(level));
    RewardList::Fill(panel.Get<engine::List>("list_reward"), rewards);
    Content()->SetAlpha(0);
    Part("btn_mask").SetTouchable(false);
}

void ProsperityUpgradeView::Celebrate() {
    engine::Transition& open = Part<engine::UiComponent>("ActMain").GetTransition("open");
    Content()->SetAlpha(1);
    Part("btn_mask").SetTouchable(true);
    open.Play();
    HoldTaps(open.Duration());
}

}   // namespace game
