/*
 * Fills the window that names a missing item, the amount and the ways to get it. The presenter
 * looks up the item's row and hands it to the view, which builds one list row for each way. A
 * click on a row goes back to the presenter, which runs the jump. The close callback runs at most
 * once, after Hide or after the jump.
 */
#include "ui_common/items/ResLackPopWindow.h"

#include "engine/core/Callback.h"
#include "engine/core/task/Wait.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

namespace game {

namespace {

constexpr float lackHeight = 360, sourcesHeadingHeight = 80, sourceHeight = 134;

std::string_view TitleKey(int itemId) {
    if (itemId == GameConfig::ItemId::Diamond) return "Tips_diamond_error_1";
    return itemId == GameConfig::ItemId::Gold ? "Tips_coin_error_1" : "Tips_item_error_1";
}

}   // namespace

void ResLackPopPresenter::Open(int itemId, int missing, engine::Callback<void()> onClose) {
    _closeCallback = std::move(onClose);
    if (const auto* item = FindRow<ItemsCfg>(itemId)) View().SetView(*item, missing);
}

void ResLackPopPresenter::Hide() {
    Close();
    // The exchange empties the member before the call, so a second Hide finds nothing to run.
    if (const auto callback = std::exchange(_closeCallback, {})) callback();
}

engine::Task<> ResLackPopPresenter::OnClickSkip(int type) {
    // The jump closes this window, so the task is detached and keeps copies of what it needs.
    const engine::Callback<void()> callback = std::exchange(_closeCallback, {});
    co_await PopUpTools::OnSkipType(type);
    if (callback) callback();
}

void ResLackPopView::OnCreated() {
    _panel = &Part<engine::UiComponent>("ActMain");
    OnClick("ActMain/btn_close", &ResLackPopPresenter::Hide);
    _list = &_panel->Get<engine::List>("list");
    _list->SetRow([this](int index, engine::UiObject& row) { RefreshItem(index, row); });
}

void ResLackPopView::SetView(const ItemsCfg& item, int lackNum) {
    const std::string name = Text(item.NameKey);
    const std::string missing = fmt::format("[color=#db0000]{}[/color]", lackNum);
    _panel->Get("title_top").SetTitle(Text(TitleKey(item.ID)));
    _panel->Get("title_content").SetTitle(Text("item_lack_100001", name, missing, name));
    _panel->Get("icon_award").SetIcon(PathDF::Common + item.Icon);
    _panel->Get("icon_floor").SetIcon(PathDF::Common + SimTools::GetFloorQualityBgIcon(item.Quality));
    // RefreshItem reads this copy by row index, so it has to be filled before the list gets its
    // count.
    _resPops.assign(item.Obtain.begin(), item.Obtain.end());
    _list->SetCount(int(_resPops.size()));
    _panel->Get("text_tag").SetVisible(!_resPops.empty());
    // Two sources add 80 + 2 * 134 = 348, so the panel is 708 high. Without sources the heading's
    // height goes too, and it stays at 360.
    const float ways = _resPops.empty() ? 0 : sourcesHeadingHeight + sourceHeight * float(_resPops.size());
    CommonTools::SetHeightAroundMiddle(*_panel, lackHeight + ways);
}

void ResLackPopView::RefreshItem(int index, engine::UiObject& row) {
    const int type = _resPops[size_t(index)];
    auto& way = dynamic_cast<engine::UiComponent&>(row);
    way.SetTitle(Text(fmt::format("lack_text_{}", type)));
    // The click keeps the number itself, not the row index, so it doesn't depend on what _resPops
    // holds later.
    OnClick(way.Get("btn"), [this, type] { Detach(Presenter().OnClickSkip(type)); });
}

}   // namespace game
