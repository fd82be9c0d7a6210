#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardShow.h"

#include <string>
#include <vector>

namespace game {

class RewardPopView;

// Shows the player his rewards. It grants nothing; the caller has done that. Rewards that come while it is open are
// added to its list.
class RewardPopPresenter final : public PresenterOf<RewardPopView> {
public:
    static void Show(const RewardMap& rewards);
    // `onClose` is called when the player closes it. Without a title it shows the usual one.
    void Open(std::vector<RewardShow> rewards, engine::Callback<void()> onClose, std::optional<std::string> title);
    bool TakesNewArgs() const override { return true; }
    void OnClosed() override;
    void OnCloseBtnClick();

private:
    std::vector<RewardShow> _rewards;
    std::vector<engine::Callback<void()>> _callbacks;
};

class RewardPopView final : public ViewOf<RewardPopPresenter> {
public:
    void SetUIConfig() override { SetConfig("RewardPopWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;

    void SetView(const std::vector<RewardShow>& rewards);
    void SetTitle(std::string_view title) override;

private:
    engine::Task<> PopIn(engine::Ref<engine::UiObject> cell, int place);

    engine::UiComponent* _panel = nullptr;
    engine::List* _rewardList = nullptr;
    engine::Life _cells;   // of the present list
};

}   // namespace game
