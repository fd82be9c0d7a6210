#include "ui_common/rewards/RewardPopWindow.h"

#include "engine/core/Log.h"
#include "engine/core/Wait.h"
#include "engine/ui/Button.h"
#include "engine/ui/Transition.h"
#include "engine/ui/UiTweens.h"
#include "framework/ZaveDedi.h"
#include "framework/language/LanguageManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

namespace {

constexpr int perRow = 5, mostRows = 6;
constexpr float rowHeight = 180, frameHeight = 200;
constexpr float secondsBetweenCells = 0.1f, popSeconds = 0.1f;

}   // namespace

void RewardPopPresenter::OnOpened(const engine::Args& args) {
    const auto rewards = args.empty() ? std::nullopt : args[0].Get<std::vector<RewardShow>>();
    if (!rewards || args.size() < 2) return engine::Log(engine::LogLevel::Error, "RewardPopPresenter 参数格式错误");

    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    std::vector<RewardShow> sorted = *rewards;
    RewardTools::RewardShowSortBySortId(sorted);
    _callback = args[1].Get<std::function<void()>>();

    auto& view = View<RewardPopView>();
    view.SetView(sorted);
    const std::string title = args.size() > 2 ? args[2].Get<std::string>().value_or("") : "";
    view.SetTitle(title.empty() ? LanguageManager::Ins().GetString("reward_tips") : title);
    Spawn(_openLife, view.Settle());
}

void RewardPopPresenter::OnCloseBtnClick() {
    if (const auto callback = std::exchange(_callback, {})) callback();
    ZaveDedi::UIMgr().HideWindow<RewardPopPresenter>();
}

void RewardPopView::OnCreated() {
    _panel = &Content()->Get<engine::UiComponent>("act");
    _rewardList = &_panel->Get<engine::List>("list_reward1");
    _rewardList->SetOpaque(false);   // taps beside the rewards close the window
    Content()->Get<engine::Button>("btn_mask").SetClick([this] {
        if (_isOpened) Presenter<RewardPopPresenter>().OnCloseBtnClick();
    });
}

void RewardPopView::SetTitle(std::string_view title) { _panel->Get("text_title").SetTitle(title); }

void RewardPopView::SetView(const std::vector<RewardShow>& rewards) {
    const int count = int(rewards.size()), rows = std::min((count + perRow - 1) / perRow, mostRows);
    CommonTools::SetHeightAroundMiddle(*_panel, float(rows) * rowHeight + frameHeight);
    _cells.Renew();
    _rewardList->ReturnAll();
    for (int i = 0; i < count; ++i) {
        auto& cell = _rewardList->TakeItem();
        RewardTools::SetRewardLabel(cell, rewards[size_t(i)], false);
        cell.SetClick([this, id = rewards[size_t(i)].Id] {
            if (_isOpened) PopUpTools::ShowPopUp(id, false);
        });
        Spawn(_cells, PopIn(&cell, i));
    }
}

// The cells come one after the other, once the panel is there.
engine::Task<> RewardPopView::PopIn(engine::Ref<engine::UiObject> cell, int place) {
    cell->SetScale(0);
    const float wait = Content()->GetTransition("Open").Duration() + secondsBetweenCells * float(place);
    co_await engine::DelayReal(wait * 1000);
    if (cell) co_await TweenScale(*cell, 0.8f, popSeconds).Unscaled();
    if (cell) co_await TweenScale(*cell, 1, popSeconds).Unscaled();
}

engine::Task<> RewardPopView::Settle() {
    co_await engine::Delay(Content()->GetTransition("Open").Duration() * 2000);
    _isOpened = true;
}

}   // namespace game
