#pragma once

#include "features/activity/pass/ActiveSeasonPassTools.h"
#include "features/shop/pay/PayTool.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>
#include <vector>

namespace game {

class ActiveSeasonPassView;

// The festival pass: a list of levels with rewards on a free track and on two that are sold.
class ActiveSeasonPassPresenter final : public PresenterOf<ActiveSeasonPassView>, public IPayListener {
public:
    static bool Delivery(const OrderExtData& extData);   // unlocks the track whose good is named in the order
    // Whether the order is for a track that can't be unlocked now: no pass is running, or the player has it already.
    static bool WaitsForNextPass(const OrderExtData& extData);

    void OnOpened() override;
    void OnUpdate(float dt) override;
    void OnPaySuccess(const OrderExtData& extData) override;

    void OnRewardClick(int passLv, SeasonPassLevel track);
    void OnGetAllReward();
    void OnBuyClick(SeasonPassLevel track);
    void RefreshView();

private:
    void Receive(const std::vector<SeasonPassItem>& items, std::string_view reason);
};

class ActiveSeasonPassView final : public ViewOf<ActiveSeasonPassPresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;

    void SetTexts(std::string_view titleKey, std::string_view desKey);
    void SetLevels(std::vector<SeasonPassStruct> data, int curLv, bool canReceive);
    void SetTracks(bool isBase, bool isAdvanced);
    void SetExp(int curExp, int needExp);
    void ScrollToFocus();

private:
    void RefreshItem(int index, engine::UiComponent& row);

    std::optional<ResourcesBar> _resBar;
    std::vector<SeasonPassStruct> _data;
    int _curLv = 0;
};

}   // namespace game
