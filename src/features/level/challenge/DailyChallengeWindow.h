#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <optional>

namespace game {

class DailyChallengeView;

// Today's challenge: its monster, its buffs, its score boxes and the button that starts a run.
class DailyChallengePresenter final : public PresenterOf<DailyChallengeView> {
public:
    void OnCreated() override;
    void Open();
    void RefreshView();

    void ChallengeClick();
    void BuyTimesCost();
    void BuyTimesAd();
    void BoxClick(size_t index);
};

class DailyChallengeView final : public ViewOf<DailyChallengePresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("DailyChallengeWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override;
    void OnClosed() override;

    void SetMap();
    void RefreshBuffList();
    void RefreshBoxList();
    void RefreshChallenge();
    engine::UiComponent& Box(size_t index) const;

    void ShowBuyTimes();

    // Nothing in the game calls these yet.
    void ShowConfirm();   // asks before a first run

private:
    // Each button of a panel closes it. Taps are ignored until its opening animation has ended.
    void OnPanelClick(const std::string& panel, std::string_view button, engine::Callback<void()> handler);
    void ShowPanel(std::string_view panel);

    std::optional<ResourcesBar> _resBar;
};

}   // namespace game
