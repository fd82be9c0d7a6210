#pragma once

#include "battle/view/DataPanel.h"
#include "framework/ui/Window.h"

#include <optional>

namespace game::battle {

class XPauseView;

// Lists the opponents and their cards. Despite its name, the battle goes on behind it. No button opens it.
class XPausePresenter final : public PresenterOf<XPauseView> {
public:
    void SetEnemySelections();

    // Nothing in the game calls this yet.
    void OnClickExitBtn();   // leaves the battle; no button is bound to it
};

class XPauseView final : public ViewOf<XPausePresenter> {
public:
    void SetUIConfig() override { SetConfig("X_PauseWin", UILayer::TopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override { _panel->Update(); }

    DataPanel& Panel() { return *_panel; }

private:
    std::optional<DataPanel> _panel;
};

}   // namespace game::battle
