#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/view/ViewTools.h"
#include "framework/ui/Window.h"

namespace game::battle {

class BattleReportView;

// Shows how a ladder battle has ended, with both players and their crews, and leads on to the settlement.
class BattleReportPresenter final : public PresenterOf<BattleReportView> {
public:
    void Open(EBattleState state, CombatType type);
    void Continue();

private:
    EBattleState _state = EBattleState::Tie;
    CombatType _type = CombatType::Main;
};

class BattleReportView final : public ViewOf<BattleReportPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_BattleReport", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;

    void SetView(EBattleState state);   // anything but a win or a loss is shown as a tie
    void SetSide(ECamp camp, const PlayerBadge& badge, const LineUp& heroes);
};

}   // namespace game::battle
