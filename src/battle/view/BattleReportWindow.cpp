#include "battle/view/BattleReportWindow.h"

#include "battle/view/StatisticsWindow.h"
#include "framework/ui/WindowKit.h"

namespace game::battle {

using engine::UiComponent;

void BattleReportPresenter::Open(EBattleState state, CombatType type) {
    _state = state;
    _type = type;
    View().SetView(state);
    View().SetSide(ECamp::Player, PlayerBadge::OfPlayer(), CrewOf(ECamp::Player));
    View().SetSide(ECamp::Opponent, PlayerBadge::OfOpponent(), CrewOf(ECamp::Opponent));
}

void BattleReportPresenter::Continue() {
    ZaveDedi::UIMgr().ShowWindowWithName("Settlement", {_state, _type});
    Close();
}

void BattleReportView::OnCreated() {
    OnClick("sheet/btn_statistic", [] { ZaveDedi::UIMgr().ShowWindow<StatisticsPresenter>(); });
    OnClick("sheet/btn_next", &BattleReportPresenter::Continue);
}

void BattleReportView::SetView(EBattleState state) {
    const bool isWin = state == EBattleState::Win, isLoss = state == EBattleState::Lose;
    Part<UiComponent>("sheet").GetController("state").SetPage(isWin ? "win" : isLoss ? "lose" : "tie");
    Part("sheet/title_over_fail").SetTitle(isLoss ? Text("X_FINISHWIN_05") : Text("R7_Battle_Tip12"));
}

void BattleReportView::SetSide(ECamp camp, const PlayerBadge& badge, const LineUp& heroes) {
    auto& panel = Part<UiComponent>(camp == ECamp::Player ? "sheet/player" : "sheet/opponent");
    const std::string side = camp == ECamp::Player ? "player" : "opp";
    badge.ShowOn(panel.Get<UiComponent>("avatar_" + side));
    panel.Get("text_name_" + side).SetTitle(badge.Name);
    panel.Get("text_cup_" + side).SetTitle(std::to_string(badge.Cups));
    SetHeroList(panel.Get<engine::List>("list_ready_" + side + "/list"), heroes);
}

}   // namespace game::battle
