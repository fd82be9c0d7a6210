#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/task/Cancel.h"
#include "framework/ui/Window.h"

#include <optional>

namespace game {

class SearchOpponentView;

// The search for an opponent, shown at sea. It asks the server for one and takes at least a few seconds; then the ships
// meet and the battle starts. Closing it before that leads back to the Battle tab, and costs nothing.
class SearchOpponentPresenter final : public PresenterOf<SearchOpponentView> {
public:
    // `isGuide`: this is the tutorial's first search, which the player can't leave.
    void Open(std::optional<bool> isGuide, std::optional<battle::CombatType> combatType);
    void OnCancelClick();
    void OnClosed() override;

private:
    engine::Task<> RandomDelay(bool isGuide, battle::CombatType combatType);

    engine::CancelSource _tokenSource;
    bool _isDeparting = false;
};

class SearchOpponentView final : public ViewOf<SearchOpponentPresenter> {
public:
    void SetUIConfig() override { SetConfig("SearchOpponentWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void SetGuide(bool isGuide);
};

}   // namespace game
