#include "ui_common/rewards/RewardPopWindow.h"

#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/UiTweens.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

namespace {

constexpr int perRow = 5, mostRows = 6;
constexpr float rowHeight = 180, frameHeight = 200;
constexpr int fewRewards = 6;   // up to so many are shown larger, if they fit
constexpr float largeCells = 1.4f;
constexpr float secondsBetweenCells = 0.1f, popSeconds = 0.1f;

}   // namespace

void RewardPopPresenter::Show(const RewardMap& rewards) {
    ShowWindow<RewardPopPresenter>(RewardTools::CommonItemDict2RewardShowList(rewards));
}

void RewardPopPresenter::Open(std::vector<RewardShow> rewards, engine::Callback<void()> onClose,
                              std::optional<std::string> title) {
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    std::ranges::move(rewards, std::back_inserter(_rewards));
    RewardTools::RewardShowSortBySortId(_rewards);
    if (onClose) _callbacks.push_back(std::move(onClose));
    View().SetView(_rewards);
    View().SetTitle(title && !title->empty() ? *title : Text("reward_tips"));
}

void RewardPopPresenter::OnCloseBtnClick() {
    for (const auto& callback : std::exchange(_callbacks, {})) callback();
    Close();
}

void RewardPopPresenter::OnClosed() {
    _rewards.clear();
    _callbacks.clear();
}

void RewardPopView::OnCreated() {
    _panel = &Part<engine::UiComponent>("act");
    _rewardList = &_panel->Get<engine::List>("list_reward1");
    _rewardList->SetOpaque(false);   // taps beside the rewards close the window
    OnLateClick("btn_mask", &RewardPopPresenter::OnCloseBtnClick);
}

void RewardPopView::SetTitle(std::string_view title) { _panel->Get("text_title").SetTitle(title); }

void RewardPopView::SetView(const std::vector<RewardShow>& rewards) {
    const int count = int(rewards.size()), rows = std::min((count + perRow - 1) / perRow, mostRows);
    const int columns = rows > 0 ? (count + rows - 1) / rows : 1;   // so that the last row isn't almost empty
    const float scale = count <= fewRewards && columns <= 3 ? largeCells : 1;
    _rewardList->SetFlow(engine::List::Flow::Down, std::min(columns, perRow));
    CommonTools::SetHeightAroundMiddle(*_panel, float(rows) * rowHeight * scale + frameHeight);
    _rewardList->SetScale(scale);
    HoldTaps(2 * Content()->GetTransition("Open").Duration());
    _cells.Renew();
    _rewardList->ReturnAll();
    for (int i = 0; i < count; ++i) {
        auto& cell = _rewardList->TakeItem();
        RewardTools::SetRewardLabel(cell, rewards[size_t(i)], false);
        OnLateClick(cell, [id = rewards[size_t(i)].Id] { PopUpTools::ShowPopUp(id, false); });
        Spawn(_cells, PopIn(&cell, i));
    }
}

// The cells come one after the other, once the panel is there.
engine::Task<> RewardPopView::PopIn(engine::Ref<engine::UiObject> cell, int place) {
    cell->SetScale(0);
    const float wait = Content()->GetTransition("Open").Duration() + secondsBetweenCells * float(place);
    co_await engine::DelayReal(wait * 1000);
    if (cell) co_await TweenScale(*cell, 0.8f, popSeconds).Unscaled().OwnedBy(_cells);
    if (cell) co_await TweenScale(*cell, 1, popSeconds).Unscaled().OwnedBy(_cells);
}

}   // namespace game
