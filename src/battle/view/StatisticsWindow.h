#pragma once

#include "battle/view/DataPanel.h"
#include "framework/ui/Window.h"

#include <optional>

namespace game::battle {

class StatisticsView;

// Shows the damage that each hero of a side has dealt so far, and the side's cards.
class StatisticsPresenter final : public PresenterOf<StatisticsView> {
public:
    void Open() { SetPlayerData(true); }
    void SetPlayerData(bool isPlayer);
    void SetEnemyData();   // in auto-chess, the list of all opponents
};

class StatisticsView final : public ViewOf<StatisticsPresenter> {
public:
    // Above the banners and cut-ins, which keep coming while it is open.
    void SetUIConfig() override { SetConfig("X_StatisticsWin", UILayer::TagWin, CacheTime::Once); }
    void OnCreated() override;
    void OnUpdate(float) override { _panel->Update(); }

    DataPanel& Panel() { return *_panel; }

private:
    std::optional<DataPanel> _panel;
};

}   // namespace game::battle
