/*
 * Lists the fruits that a mix would consume and carries out the mix once the player confirms. The
 * presenter keeps the FruitMix from Open, so what is mixed is what was shown.
 */
#include "features/progress/tree/DivineFruitMixWindow.h"

#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/progress/tree/FruitDisplay.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/ShowReward.h"

namespace game {

void DivineFruitMixPresenter::Open(const FruitMix& mix) {
    _mix = mix;
    View().ShowFruits(mix.Consumed);
}

void DivineFruitMixPresenter::OnClosed() { DivineTreeDetailPresenter::RefreshIfOpen(); }

void DivineFruitMixPresenter::OnSureBtnClick() {
    Close();
    // The window is closed by now whatever the outcome, and the reward appears only if Mix reports
    // success.
    if (DivineTreeManager::Ins().Mix(_mix))
        SimTools::ShowReward({.RewardDic = _mix.Result, .IsAddRwd = false, .IsMerge = true}, "");
}

void DivineFruitMixView::OnCreated() {
    CloseOnClick("ActMain/btn_close");
    OnClick("ActMain/btn_sure", &DivineFruitMixPresenter::OnSureBtnClick);
}

void DivineFruitMixView::ShowFruits(const FruitCounts& fruits) {
    auto& list = Part<engine::List>("ActMain/list");
    list.ReturnAll();
    for (const auto& [id, count] : fruits) FruitDisplay::SetFruitCell(list.TakeItem(), id, count);
}

}   // namespace game
