#pragma once

#include "data/items/RewardShow.h"
#include "engine/ui/List.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

// Tells the player what he has received. It only shows; who opens it has granted the rewards.
//
// Arguments: std::vector<RewardShow>, then std::function<void()> or none for the moment when the player closes it, then
// a title if it isn't the usual one. Opened anew while it is open, it shows the new ones.
class RewardPopPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnNewArgs(const engine::Args& args) override { OnOpened(args); }
    void OnCloseBtnClick();

private:
    std::function<void()> _callback;
};

class RewardPopView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("RewardPopWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void OnClosed() override { _isOpened = false; }

    void SetView(const std::vector<RewardShow>& rewards);
    void SetTitle(std::string_view title) override;
    engine::Task<> Settle();   // taps count from then on

private:
    engine::Task<> PopIn(engine::Ref<engine::UiObject> cell, int place);

    engine::UiComponent* _panel = nullptr;
    engine::List* _rewardList = nullptr;
    engine::Life _cells;   // of the present list
    bool _isOpened = false;
};

}   // namespace game
