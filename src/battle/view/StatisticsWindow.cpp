#include "battle/view/StatisticsWindow.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/SkillCards.h"
#include "battle/view/ViewTools.h"

namespace game::battle {

void StatisticsPresenter::SetPlayerData(bool isPlayer) {
    View().Panel().SetSide(isPlayer ? PlayerBadge::OfPlayer() : PlayerBadge::OfOpponent(),
                           CrewOf(isPlayer ? ECamp::Player : ECamp::Opponent), isPlayer);
    const HeroStatisticsManager* statistics = HeroStatisticsManager::Ins();
    View().Panel().SetStatisticsView(statistics ? statistics->GetStatisticsData(isPlayer) : SideStatistics(), isPlayer);
    const BaseBattle* battle = CurrentBattle();
    const ECamp camp = isPlayer ? ECamp::Player : ECamp::Opponent;
    View().Panel().SetSkillView(battle ? battle->Cards().GetSelectSkillList(battle->GetInsID(camp)) : ChosenCards());
}

void StatisticsPresenter::SetEnemyData() {
    if (IsAutoChess())
        View().Panel().SetEnemySelections(GetEnemySelections());
    else
        SetPlayerData(false);
}

void StatisticsView::OnCreated() {
    auto& panel = Part<engine::UiComponent>("action");
    _panel.emplace(panel, panel, Part<engine::UiComponent>("skill_pop"));
    CloseOnClick("btn_sure");
    CloseOnClick("action/close_btn");
    OnClick("action/button_mydata", &StatisticsPresenter::SetPlayerData, true);
    OnClick("action/button_enemydata", &StatisticsPresenter::SetEnemyData);
}

}   // namespace game::battle
