#include "ui_common/items/ResLackPopWindow.h"

#include "engine/core/Wait.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Transition.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PathDF.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/ItemsCfg.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiPlaces.h"

#include <fmt/format.h>

namespace game {

namespace {

constexpr float plainHeight = 360, headingHeight = 80, wayHeight = 134;

std::string_view TitleKey(int itemId) {
    if (itemId == GameConfig::ItemId::Diamond) return "Tips_diamond_error_1";
    return itemId == GameConfig::ItemId::Gold ? "Tips_coin_error_1" : "Tips_item_error_1";
}

}   // namespace

void ResLackPopPresenter::OnOpened(const engine::Args& args) {
    const int itemId = args.at(0).Get<int>().value_or(0), missing = args.at(1).Get<int>().value_or(0);
    _closeCallback = args.size() > 2 ? args[2].Get<std::function<void()>>() : nullptr;
    if (const auto* item = TableManager::Ins().GetTableData<ItemsCfg>(itemId))
        View<ResLackPopView>().SetView(*item, missing);
}

void ResLackPopPresenter::Hide() {
    ZaveDedi::UIMgr().HideWindow<ResLackPopPresenter>();
    if (const auto callback = std::exchange(_closeCallback, {})) callback();
}

engine::Task<> ResLackPopPresenter::OnClickSkip(int type) {
    // The jump closes this window, so the task belongs to nobody and keeps what it needs.
    const std::function<void()> callback = std::exchange(_closeCallback, {});
    co_await PopUpTools::OnSkipType(type);
    if (callback) callback();
}

void ResLackPopView::OnCreated() {
    _panel = &Content()->Get<engine::UiComponent>("ActMain");
    _panel->Get<engine::Button>("btn_close").SetClick([this] { Presenter<ResLackPopPresenter>().Hide(); });
    _list = &_panel->Get<engine::List>("list");
    _list->SetRow([this](int index, engine::UiObject& row) { RefreshItem(index, row); });
}

void ResLackPopView::SetView(const ItemsCfg& item, int lackNum) {
    const LanguageManager& language = LanguageManager::Ins();
    const std::string name = language.GetString(item.NameKey);
    const std::string missing = fmt::format("[color=#db0000]{}[/color]", lackNum);
    _panel->Get("title_top").SetTitle(language.GetString(TitleKey(item.ID)));
    _panel->Get("title_content").SetTitle(engine::Format(language.GetString("item_lack_100001"), name, missing, name));
    _panel->Get("icon_award").SetIcon(PathDF::Common + item.Icon);
    _panel->Get("icon_floor").SetIcon(PathDF::Common + SimTools::GetFloorQualityBgIcon(item.Quality));
    _resPops.assign(item.Obtain.begin(), item.Obtain.end());
    _list->SetCount(int(_resPops.size()));
    _panel->Get("text_tag").SetVisible(!_resPops.empty());
    const float ways = _resPops.empty() ? 0 : headingHeight + wayHeight * float(_resPops.size());
    CommonTools::SetHeightAroundMiddle(*_panel, plainHeight + ways);
}

void ResLackPopView::RefreshItem(int index, engine::UiObject& row) {
    const int type = _resPops[size_t(index)];
    auto& way = dynamic_cast<engine::UiComponent&>(row);
    way.SetTitle(LanguageManager::Ins().GetString(fmt::format("lack_text_{}", type)));
    way.Get<engine::Button>("btn").SetClick(
        [this, type] { Detach(Presenter<ResLackPopPresenter>().OnClickSkip(type)); });
}

}   // namespace game
