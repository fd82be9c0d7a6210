/*
 * Draws one camp's line-up and turns touches on it into calls of the owner's handlers. Show stores
 * the line-up and then fills the list, whose rows and handlers read the stored copy by position.
 * The panel doesn't change the line-up itself: a drop is only reported through OnDrop. The
 * floating card belongs to the shared HeroDragDropManager, while the panel fades and shakes its
 * own items.
 */
#include "features/hero/screen/HeroLineUpPanel.h"

#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Graph.h"
#include "features/hero/screen/HeroDragDropManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"

namespace game {

using engine::UiComponent;

namespace {

// An empty position, or an id without a hero row or battle row, loads no model.
void ShowFigure(UiComponent& card, const HeroItemShow& show) {
    const auto* hero = show.State == EHeroShowState::Empty ? nullptr : FindRow<HeroCfg>(show.Id);
    const auto* fight = hero ? FindRow<HeroFightCfg>(hero->HeroFightStarID) : nullptr;
    if (fight) HeroTool::ShowHeroModel(card.Get<engine::Graph>("model"), *fight);
}

}   // namespace

std::string HeroTool::GetCampName(EFilterType camp) {
    if (camp == EFilterType::Pirate) return Text("R7_Hero_Tip12");
    return camp == EFilterType::SeaMonster ? Text("R7_Hero_Tip13") : Text("R7_Hero_Tip17");
}

HeroLineUpPanel::HeroLineUpPanel(UiComponent& label, HeroDragDropManager& drag, Handlers handlers)
    : _label(label), _list(label.Get<engine::List>("list")), _drag(drag), _handlers(std::move(handlers)) {
    // The handlers keep `this`, so the panel must stay at one address. That is why it can't be
    // copied.
    _list.SetRow(
        [this](int position, engine::UiObject& item) { RenderItem(position, static_cast<UiComponent&>(item)); });
    _label.Get("btn_bond").SetClick([this] { _handlers.OnBond(_lineUp.Camp); });
}

void HeroLineUpPanel::Show(CampLineUp lineUp, bool isShaking) {
    _lineUp = std::move(lineUp);
    _isShaking = isShaking;
    // Camps are numbered from 1 and the controller's pages from 0.
    const int campPage = int(_lineUp.Camp) - 1;
    _label.SetTitle(HeroTool::GetCampName(_lineUp.Camp));
    _label.GetController("camp").SetIndex(campPage);
    _label.GetController("leader_plot").SetIndex(_lineUp.IsLeaderUnlocked);

    auto& plot = _label.Get<UiComponent>("lab_leader_plot");
    // The light may still be playing from PlayerLeaderAnim, so it is stopped before the page is
    // set for the new line-up.
    plot.GetTransition("light").Stop();
    plot.GetController("light").SetIndex(_lineUp.HasLeader);

    auto& bond = _label.Get<UiComponent>("btn_bond");
    bond.Get("reddot").SetVisible(_lineUp.IsBondNew);
    bond.GetController("camp").SetIndex(campPage);
    // A bond of 3 heroes selects index 2. Without a bond the index is -1.
    bond.GetController("count").SetIndex(_lineUp.BondCount - 1);

    // Must follow the assignment of _lineUp, since RenderItem reads its cards, and come before the
    // shaking, which goes through the list's items.
    _list.SetCount(int(_lineUp.Cards.size()));
    HeroShakeAnim(isShaking);
}

void HeroLineUpPanel::PlayerLeaderAnim() {
    auto& plot = _label.Get<UiComponent>("lab_leader_plot");
    plot.GetController("light").SetIndex(0);
    // The light's page is turned on only when the transition has finished.
    plot.GetTransition("light").Play([&plot] { plot.GetController("light").SetIndex(1); });
    SoundManager::Ins().Play("LeaderCrowned");
}

UiComponent& HeroLineUpPanel::CardAt(int position) const {
    return static_cast<UiComponent*>(_list.ItemAt(position))->Get<UiComponent>("hero");
}

void HeroLineUpPanel::RenderItem(int position, UiComponent& item) {
    const HeroItemShow& show = _lineUp.Cards[size_t(position)];
    auto& card = item.Get<UiComponent>("hero");
    HeroTool::SetHeroLabelV2(card, show, [this, position] { _handlers.OnTap(_lineUp, position); });
    ShowFigure(card, show);
    item.SetDraggable(show.State != EHeroShowState::Empty);
    item.Set(engine::UiEvents::DragStart,
             [this, position, &item](engine::UiEvent& event) { StartDrag(position, item, event.TouchId); });
    item.Set(HeroDragDropManager::DropEvent, [this, position](engine::UiEvent& event) { Drop(position, event); });
}

// The item is faded and not hidden, because the list would close the gap of a hidden one.
void HeroLineUpPanel::StartDrag(int position, UiComponent& item, int touchId) {
    constexpr float liftedAlpha = 0.3f;
    // Ends the item's own drag, so that it stays in the list while the floating card moves
    // instead.
    engine::UiRoot::Get().StopDrag(&item);
    // Must come before the fading. The manager ignores a second drag and would not run its
    // callback, so the item would stay faded.
    if (_drag.IsDragging()) return;
    item.SetAlpha(liftedAlpha);
    HeroShakeAnim(true);
    SoundManager::Ins().Play("BattleStartDrag");
    _drag.StartDrag(item, _lineUp.Cards[size_t(position)], touchId, [this, &item] {
        item.SetAlpha(1);
        // Goes back to the state that Show asked for: the figures keep shaking if the player still
        // has to choose a position.
        HeroShakeAnim(_isShaking);
    });
}

void HeroLineUpPanel::Drop(int position, const engine::UiEvent& event) {
    // The initiator is the item that the drag began on. The index is negative if it isn't in this
    // list, and equals `position` if it was dropped on itself; both are ignored. Dragging the
    // first card onto the third reports 0 and 2.
    const int from = _list.IndexOfItem(*event.Initiator);
    if (from >= 0 && from != position) _handlers.OnDrop(_lineUp.Camp, from, position);
}

void HeroLineUpPanel::HeroShakeAnim(bool play) {
    constexpr int forever = -1;
    for (int position = 0; position < _list.Count(); ++position) {
        engine::Transition& shake = static_cast<UiComponent*>(_list.ItemAt(position))->GetTransition("shake");
        if (play) {
            shake.Play(forever);
        } else {
            shake.Stop();
            // A shake stopped halfway can leave the card tilted.
            CardAt(position).SetRotation(0);
        }
    }
}

}   // namespace game
