#include "battle/view/DataPanel.h"

#include "battle/board/SelectableSkill.h"
#include "battle/core/BattleContext.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/view/ViewTools.h"
#include "data/hero/HeroData.h"
#include "engine/input/Input.h"
#include "engine/math/Numbers.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/ProgressBar.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/SkillListCfg.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/UiPlaces.h"

namespace game::battle {

using engine::List;
using engine::UiComponent;
using engine::UiObject;

std::vector<EnemySelectionData> GetEnemySelections() {
    std::vector<EnemySelectionData> opponents;
    const BattleContext* context = BattleContext::Current();
    if (!context) return opponents;
    for (const auto& [insID, side] : context->Entities().Opponents) {
        const PlayerBadge badge = PlayerBadge::Of(*side->Combatant);
        opponents.push_back(
            {badge.Name, badge.Icon, badge.Frame, side->CaptainLevel, context->Cards().GetSelectSkillList(insID)});
    }
    return opponents;
}

void DataPanel::SetSide(const PlayerBadge& badge, const LineUp& crew, bool isPlayer) {
    auto& plate = _panel.Get<UiComponent>("com_side");
    plate.GetController("side").SetIndex(!isPlayer);
    badge.ShowOn(plate.Get<UiComponent>("avatar"));
    plate.Get("text_name").SetTitle(badge.Name);
    plate.Get("text_cup").SetTitle(std::to_string(badge.Cups));
    plate.GetController("cups").SetPage(IsAutoChess() ? "points" : "trophies");
    auto& faces = plate.Get<List>("list_crew");
    faces.ReturnAll();
    for (const auto& hero : crew) {
        UiComponent& face = faces.TakeItem();
        face.SetIcon(PathDF::Common + hero->Config()->HeroIcon);
        face.SetTitle(engine::Format("Lv.{0}", hero->Lv));
        face.GetController("quality").SetIndex(hero->Config()->Quality - 1);
    }
}

void DataPanel::SetStatisticsView(const SideStatistics& statistics, bool isPlayer) {
    auto& list = _panel.Get<List>("list_defencedata");
    list.ReturnAll();
    for (const StatisticsData& hero : statistics.Heroes) {
        UiComponent& row = list.TakeItem();
        const float share = statistics.TotalDamage > 0 ? float(hero.Damage) * 100 / float(statistics.TotalDamage) : 0;
        row.Get("com_hero/loader_icon").SetIcon(hero.Icon);
        row.Get("com_statistics/text_statistic").SetTitle(CommonTools::FormatNum(hero.Damage));
        row.Get<engine::ProgressBar>("com_statistics/n53").SetValue(engine::ToInt(share));
    }
    list.ScrollTo(0);   // the other side's list may have been scrolled
    _panel.Get("text_no_damage").SetVisible(statistics.Heroes.empty());
    SelectTab(isPlayer, 0);
}

void DataPanel::SetSkillView(const ChosenCards& cards) {
    FillCards(_panel.Get<List>("list_cards"), cards);
    _panel.Get("text_no_cards").SetVisible(cards.empty());
    FitToRows();
}

void DataPanel::SetEnemySelections(const std::vector<EnemySelectionData>& opponents) {
    auto& list = _panel.Get<List>("enemy_list");
    list.ReturnAll();
    for (const EnemySelectionData& opponent : opponents) {
        UiComponent& row = list.TakeItem();
        row.Get("icon_loader").SetIcon(opponent.Icon);
        row.Get("frame_loader").SetIcon(opponent.Frame);
        row.Get("name_Text").SetTitle(opponent.Name);
        row.Get("level_text").SetTitle(std::to_string(opponent.Level));
        FillCards(row.Get<List>("selection_list"), opponent.Skills);
    }
    SelectTab(false, 1);
    FitToRows();
}

void DataPanel::Update() {
    if (engine::Input::PointerWentDown()) _tip.SetVisible(false);
}

void DataPanel::SelectTab(bool isPlayer, int page) {
    _panel.GetController("tag").SetIndex(page);
    _panel.Get<UiComponent>("button_mydata").GetController("state").SetIndex(isPlayer);
    _panel.Get<UiComponent>("button_enemydata").GetController("state").SetIndex(!isPlayer);
}

void DataPanel::FitToRows() {
    constexpr float gap = 8, margin = 62;
    const auto heightFor = [](List& list, int perRow, int mostRows) {
        const int rows = std::clamp((list.Count() + perRow - 1) / perRow, 1, mostRows);
        return float(rows) * (list.ItemSize().y + gap);
    };
    auto &heroes = _panel.Get<List>("list_defencedata"), &cards = _panel.Get<List>("list_cards"),
         &opponents = _panel.Get<List>("enemy_list");
    UiObject& heading = _panel.Get("selection_text");
    heroes.SetHeight(heightFor(heroes, 1, 4));
    heading.SetY(heroes.Y() + heroes.Height() + gap);
    cards.SetHeight(heightFor(cards, 6, 2));
    cards.SetY(heading.Y() + heading.Height() + gap / 2);
    _panel.Get("text_no_cards").SetY(cards.Y());
    const bool showsOpponents = _panel.GetController("tag").Index() == 1;
    const float end = showsOpponents ? opponents.Y() + heightFor(opponents, 1, 5) : cards.Y() + cards.Height();
    CommonTools::SetHeightAroundMiddle(_frame, _frame.Height() + end + margin - _panel.Height());
}

void DataPanel::FillCards(List& list, const ChosenCards& cards) {
    list.ReturnAll();
    for (const auto& [id, count] : cards) {
        const auto* row = FindRow<SkillListCfg>(id);
        if (!row) continue;
        UiComponent& card = list.TakeItem();
        card.Get("loader_icon").SetIcon(PathDF::Common + row->SkillIcon);
        card.GetController("c1").SetIndex(row->SkillQuality - 1);
        card.SetTitle(count < 2 ? "" : engine::Format("x{0}", count));
        card.SetClick([this, row, &card] { OnSkillClick(row->ID, card); });
    }
    list.ScrollTo(0);
}

void DataPanel::OnSkillClick(int cardId, const engine::UiObject& card) {
    _tip.Get("title_desc").SetTitle(CardDescription(GetRow<SkillListCfg>(cardId)));
    const engine::Vector2 top = CommonTools::GetGObjCenterTop(card);
    const float left = std::clamp(top.x - _tip.Width() / 2, 0.f, engine::UiRoot::RootWidth - _tip.Width());
    _tip.SetPosition(left, top.y - 10 - _tip.Height());
    engine::UiObject& arrow = _tip.Get("n14");
    arrow.SetX(top.x - left - arrow.Width() / 2);
    _tip.SetVisible(true);
}

}   // namespace game::battle
