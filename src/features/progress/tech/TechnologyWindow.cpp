/*
 * Shows the technology rows in a scrolling list, with a lit path up to the progress made and a
 * mask over the rows above the player's level. RefreshView passes fresh rows to SetTechList, which
 * works out the progress marks before the list fills its rows from them. Rows are stored from the
 * top, while the marks count from the bottom, so the code converts between index and height. A tap
 * opens the popup, whose callback refreshes this window and celebrates the new technology.
 */
#include "features/progress/tech/TechnologyWindow.h"

#include "data/blocks/TechnologyData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "features/progress/tech/TechnologyPopWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>

namespace game {
namespace {

constexpr int perRow = 3;

// The path runs through the rows in a zigzag.
std::string ButtonName(int rowIndex, int place) {
    // Even rows run from btn_small1 to btn_small3 and odd rows the other way: place 0 of row 1 is
    // btn_small3.
    return "btn_small" + std::to_string(rowIndex % 2 == 0 ? place + 1 : perRow - place);
}

}   // namespace

void TechnologyPresenter::OnOpened() {
    GetData<TechnologyData>().UpdateAttr();
    RefreshView();
    // Scrolling uses _rows and _lastNormal, so it has to follow the refresh.
    View().ScrollToProgress();
}

void TechnologyPresenter::OnClosed() { CityEntries::Refresh("Power"); }

void TechnologyPresenter::RefreshView() {
    const int charts = SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Gene);
    View().Part("btn_gene").SetTitle(CommonTools::FormatNum(charts));
    View().SetTechList(TechLadder::Build(), PlayerManager::Ins().GetLv());
}

void TechnologyPresenter::OnTechClick(int techId, engine::Vector2 position) {
    // The popup may outlive this window, so the callback holds a Ref and checks it before use.
    ShowWindow<TechnologyPopPresenter>(techId, position, [window = engine::Ref<TechnologyPresenter>(this), techId] {
        if (!window) return;
        window->RefreshView();
        window->View().Celebrate(techId);
    });
}

void TechnologyView::OfferToGuide() {
    struct Target {
        const char *Get, *Click, *Button;
        int FromEnd;
    };
    // FromEnd counts upwards from the lowest row that is built, with 1 for that row itself.
    for (const Target target : {Target{"GetGuideLeftFirstBtn", "GuideOnClickLeftFirstBtn", "btn_small3", 1},
                                Target{"GetGuideRightBtn", "GuideOnClickRightBtn", "btn_big", 3}}) {
        const auto find = [target](BaseView& view, const engine::Args&) {
            return static_cast<TechnologyView&>(view).GuideButton(target.FromEnd, target.Button);
        };
        CommonTools::AddClassFunc("Technology", target.Get, find);
        CommonTools::AddClassFunc("Technology", target.Click, [find](BaseView& view, const engine::Args& args) {
            // Fires the button's own click, so the guide takes the same route as a tap. A button
            // that isn't found is skipped.
            if (engine::UiObject* button = find(view, args)) button->FireClick();
            return engine::Value();
        });
    }
}

engine::UiObject* TechnologyView::GuideButton(int fromEnd, std::string_view name) const {
    // ItemAt gives null for rows out of view, so the search goes back to the last row that is
    // built. If that is row 7, a fromEnd of 3 picks row 5.
    int last = _list->Count() - 1;
    while (last > 0 && !_list->ItemAt(last)) --last;
    auto* row = static_cast<engine::UiComponent*>(_list->ItemAt(last + 1 - fromEnd));
    return row ? row->Child(name) : nullptr;
}

void TechnologyView::OnCreated() {
    _resBar.emplace(Part<engine::UiComponent>("ResBar"));
    _list = &Part<engine::List>("list");
    // No rows exist yet. SetTechList sets the real count once _rows is filled, since FillRow
    // indexes into it.
    _list->SetCount(0);
    _list->SetRow(
        [this](int index, engine::UiObject& item) { FillRow(index, static_cast<engine::UiComponent&>(item)); });
    Part("btn_gene").SetIcon(PathDF::Common + GetRow<ItemsCfg>(GameConfig::ItemId::Gene).Icon);
    OnClick("btn_gene", [] { PopUpTools::ShowPopUp(GameConfig::ItemId::Gene, false); });
    CloseOnClick("btn_back");
}

void TechnologyView::SetTechList(std::vector<TechSet> rows, int playerLevel) {
    _rows = std::move(rows);
    _reachedRows = 0;
    _lastNormal = _lastSpecialRow = -1;
    int position = 0;
    // Goes from the bottom row up, so the last match found is also the highest. `position` numbers
    // the normal technologies in the same direction, starting at 0.
    for (int height = 0; height < int(_rows.size()); ++height) {
        const TechSet& row = _rows[_rows.size() - 1 - size_t(height)];
        // Relies on levels that rise with height, because it counts the rows below a match as
        // reached too.
        if (row.Lv <= playerLevel) _reachedRows = height + 1;
        if (row.Special && !row.Special->IsLocked) _lastSpecialRow = height;
        for (const TechItem& item : row.TechItems) {
            if (!item.IsLocked) _lastNormal = position;
            ++position;
        }
    }
    // The lowest closed row gives the level for the line. With 10 rows and 4 reached, 6 are
    // closed, and index 5 is the row just above the boundary.
    if (const size_t closedRows = _rows.size() - size_t(_reachedRows); closedRows > 0)
        Part("line").SetTitle(Text("TECHNOLOGY_NEXT_LEVEL", _rows[closedRows - 1].Lv));
    _list->SetCount(int(_rows.size()));
}

// The row above the highest unlocked technology comes first, since the next one to buy may be there.
void TechnologyView::ScrollToProgress() {
    // With 10 rows and _lastNormal at 7, the height is 7 / 3 = 2 and the index 7, so the list
    // scrolls to row 6. If nothing is unlocked, -1 counts as 0 and leads to the bottom row.
    const int highest = int(_rows.size()) - 1 - std::max(_lastNormal, 0) / perRow;
    _list->ScrollTo(std::max(highest - 1, 0), false, true);
    // Scrolling moves the boundary, so the mask is placed at once and not left to the next
    // OnUpdate.
    PlaceMask();
}

engine::UiObject* TechnologyView::FindButton(int techId) const {
    for (int index = 0; index < int(_rows.size()); ++index) {
        auto* item = static_cast<engine::UiComponent*>(_list->ItemAt(index));
        if (!item) continue;
        const TechSet& row = _rows[size_t(index)];
        if (row.Special && row.Special->Config->ID == techId) return item->Child("btn_big");
        // Has to use the same ButtonName mapping as FillRow, or another technology's button would
        // be returned.
        for (int place = 0; place < int(row.TechItems.size()); ++place)
            if (row.TechItems[size_t(place)].Config->ID == techId) return item->Child(ButtonName(index, place));
    }
    return nullptr;
}

void TechnologyView::Celebrate(int techId) {
    SoundManager::Ins().PlayEft(SoundNameDefine::EquipUpgrade);
    // The sound plays in either case, but the transition needs a button that is in view.
    if (auto* button = static_cast<engine::UiComponent*>(FindButton(techId))) button->GetTransition("unlock").Play();
}

void TechnologyView::FillRow(int index, engine::UiComponent& item) {
    const TechSet& row = _rows[size_t(index)];
    const int height = int(_rows.size()) - 1 - index;
    item.Get("title_layer").SetTitle(std::to_string(row.Lv));
    item.GetController("progress_pos").SetIndex(index % 2 == 0);
    item.GetController("status").SetIndex(row.Special ? 2 : 1);
    for (int place = 0; place < int(row.TechItems.size()); ++place)
        FillButton(item.Get<engine::UiComponent>(ButtonName(index, place)), row.TechItems[size_t(place)]);
    if (row.Special) FillButton(item.Get<engine::UiComponent>("btn_big"), *row.Special);

    // A piece of the path is lit when the technology that it leads to is unlocked.
    int leadsTo = height * perRow;
    // At height 2 the pieces stand for positions 6, 7, 8 and 9, so a _lastNormal of 7 lights the
    // first two. Position 9 is the first of the row above, so normal_top lights together with that
    // row's normal_bottom.
    for (const char* piece : {"normal_bottom", "normal_h1", "normal_h2", "normal_top"})
        item.GetController(piece).SetIndex(_lastNormal >= leadsTo++);
    // The lower piece leads to this row and the upper one to higher rows, so the upper one needs
    // an unlocked special technology further up.
    item.GetController("special_bottom").SetIndex(_lastSpecialRow >= height);
    item.GetController("special_top").SetIndex(_lastSpecialRow > height);
}

void TechnologyView::FillButton(engine::UiComponent& button, const TechItem& tech) {
    button.SetIcon(PathDF::Common + tech.Config->Icon);
    button.GetController("status").SetIndex(!tech.IsLocked);
    button.GetController("reddot").SetIndex(tech.IsReddot);
    // The position is read at the tap, because the button moves as the list scrolls.
    OnClick(button, [this, &button, id = tech.Config->ID] {
        Presenter().OnTechClick(id, CommonTools::GetGObjCenterTop(button));
    });
}

// A dark mask covers the rows whose level the player has not reached.
void TechnologyView::PlaceMask() {
    const int closedRows = int(_rows.size()) - _reachedRows;
    // Where the closed rows end, measured from the top of the list: 6 rows of 200 scrolled by 900
    // end at 300. Zero or less means that they have scrolled out above.
    const float boundary = _list->ItemSize().y * float(closedRows) - _list->Scroll()->Y();
    engine::UiObject &mask = Part("mask"), &line = Part("line");
    mask.SetVisible(closedRows > 0 && boundary > 0);
    mask.SetHeight(std::clamp(boundary, 0.f, _list->Height()));
    // When the boundary lies below the visible part, the mask fills the list and the line has no
    // place in it.
    line.SetVisible(mask.IsVisible() && boundary < _list->Height());
    line.SetY(_list->Y() + boundary - line.Height() / 2);
}

}   // namespace game
