/*
 * Lets the player pick an area and sends the choice to the server. The presenter holds the
 * selected id, and the view redraws the list and the map whenever it changes. Confirming closes
 * the window only after the server has accepted.
 */
#include "features/chess/SelectAreaWindow.h"

#include "features/chess/ChessAreas.h"
#include "features/chess/ChessManager.h"
#include "features/chess/ChessWindow.h"
#include "framework/ui/WindowKit.h"

#include <algorithm>

namespace game {

using engine::UiComponent;

void SelectAreaPresenter::Open(int proposedAreaId) {
    const std::vector<int> ids = ChessAreas::Ids();
    if (ids.empty()) return Close();
    // A proposed id that isn't among the areas is replaced by the first one, so the selection is
    // always a listed area.
    _selectedId = std::ranges::count(ids, proposedAreaId) > 0 ? proposedAreaId : ids.front();
    View().SetSelected(_selectedId);
}

void SelectAreaPresenter::Select(int areaId) {
    // Tapping the selected area again changes nothing and redraws nothing.
    if (std::exchange(_selectedId, areaId) != areaId) View().SetSelected(areaId);
}

engine::Task<> SelectAreaPresenter::SetArean() {
    const bool isAccepted = co_await ChessManager::ChooseArea(_selectedId);
    // After a failure the window stays open, so the player can confirm again or leave by the
    // button that now appears.
    if (!isAccepted) co_return View().ShowWayBack();
    SoundManager::Ins().Play("CrewAboard");
    Close();
}

// There is no auto-chess without an area, so its window behind this one closes too.
void SelectAreaPresenter::TurnBack() {
    if (auto* chess = GetWindow<ChessPresenter>()) chess->OnCloseClick();
    Close();
}

void SelectAreaView::OnCreated() {
    OnClick("ActMain/btn_sure", &SelectAreaPresenter::Confirm);
    OnClick("ActMain/btn_close", &SelectAreaPresenter::TurnBack);
}

void SelectAreaView::ShowWayBack() { Part("ActMain/btn_close").SetVisible(true); }

void SelectAreaView::SetSelected(int areaId) {
    const std::vector<int> ids = ChessAreas::Ids();
    auto& list = Part<engine::List>("ActMain/list");
    // The row function holds copies of the ids and the selection, so a new selection has to set it
    // again.
    list.SetRow([this, ids, areaId](int index, engine::UiObject& item) {
        const int id = ids[size_t(index)];
        item.SetTitle(ChessAreas::NameOf(id));
        item.SetIcon(ChessAreas::IconOf(id));
        static_cast<UiComponent&>(item).GetController("isSelect").SetIndex(id == areaId);
        OnClick(item, &SelectAreaPresenter::Select, id);
    });
    list.SetCount(int(ids.size()));
    ChessAreas::FillMap(Part<UiComponent>("ActMain/area"), areaId);
}

}   // namespace game
