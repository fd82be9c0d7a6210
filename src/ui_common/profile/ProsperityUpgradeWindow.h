#pragma once

#include "framework/ui/Window.h"
#include "ui_common/rewards/DropBag.h"

namespace game {

class ProsperityUpgradeView;

// Celebrates a new player level, once the player has closed the rewards that brought it.
class ProsperityUpgradePresenter final : public PresenterOf<ProsperityUpgradeView> {
public:
    void Open(int level, const RewardMap& rewards);
    bool TakesNewArgs() const override { return true; }
    void OnUpdate(float) override;
    void OnClosed() override;

private:
    bool _isWaiting = false;
};

// Grants the rewards of all newly reached levels, and optionally shows them.
void PayLevels(int oldLevel, int newLevel, bool isShown);

class ProsperityUpgradeView final : public ViewOf<ProsperityUpgradePresenter> {
public:
    void SetUIConfig() override { SetConfig("ProsperityUpgradeWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(int level, const RewardMap& rewards);   // fills it, but shows nothing yet
    void Celebrate();
};

}   // namespace game
