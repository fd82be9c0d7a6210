#include "battle/view/XPauseWindow.h"

#include "battle/core/BattleHooks.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/view/ViewTools.h"

namespace game::battle {

void XPausePresenter::SetEnemySelections() { View().Panel().SetEnemySelections(GetEnemySelections()); }

void XPausePresenter::OnClickExitBtn() {
    const auto* battle = dynamic_cast<const MainBattle*>(CurrentBattle());
    if (!battle) return;
    GameManager::Ins()->ExitBattle();
    if (battle->Context.Type == CombatType::Main)
        BattleHooks::Ins().BackToCity({CombatType::Main, battle->MainLevelId, battle->IsMainNewLV});
    else
        BattleHooks::Ins().BackToCity({});
}

void XPauseView::OnCreated() {
    _panel.emplace(Part("sheet"), Part<engine::UiComponent>("sheet/com_act"), Part<engine::UiComponent>("skill_pop"));
    _panel->SetSide(PlayerBadge::OfPlayer(), CrewOf(ECamp::Player), true);
    _panel->SetStatisticsView({}, true);
    _panel->SetSkillView({});
    CloseOnClick("sheet/btn_start");
    CloseOnClick("sheet/com_act/close_btn");
    OnClick("sheet/com_act/button_enemydata", &XPausePresenter::SetEnemySelections);
}

}   // namespace game::battle
