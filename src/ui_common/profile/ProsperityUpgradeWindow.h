#pragma once

#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"
#include "ui_common/rewards/DropBag.h"

namespace game {

// Celebrates a new player level. Arguments: the level, and a RewardMap with what it has brought.
class ProsperityUpgradePresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnNewArgs(const engine::Args& args) override { OnOpened(args); }
    void OnClosed() override;
};

// The player has risen: grants what all new levels bring, and shows it if asked to.
void PayLevels(int oldLevel, int newLevel, bool isShown);

class ProsperityUpgradeView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("ProsperityUpgradeWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(int level, const RewardMap& rewards);

private:
    bool _isOpen = false;   // a tap closes it
};

}   // namespace game
