#include "ui_common/items/BackpackWindow.h"

#include "data/items/SimDataManager.h"
#include "engine/core/collection/StableSort.h"
#include "engine/core/task/Wait.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/EquipCfg.h"
#include "tables/ItemsCfg.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/SimTools.h"

#include <tuple>

namespace game {

namespace {

namespace Type = GameConfig::ResourceType;

// Waits for the player to open or use it.
bool CanBeUsed(const ItemsCfg& item) { return item.Type == Type::ChipBox || item.Type == Type::SelectDrop; }

}   // namespace

bool BackpackPresenter::GetShowFromType(const ItemsCfg& item) {
    return (item.Type >= Type::Production && item.Type <= Type::HeroUpgrade) || CanBeUsed(item);
}

std::vector<ItemsStruct> BackpackPresenter::ShownItems() {
    std::vector<ItemsStruct> items = SimDataManager::Ins().GetAllItems();
    std::erase_if(items, [](const ItemsStruct& item) { return !item.Config || !GetShowFromType(*item.Config); });
    engine::StableSortBy(items, [](const ItemsStruct& item) {
        const ItemsCfg& row = *item.Config;
        return std::tuple(row.Sort, -row.Quality, row.TypePar.empty() ? 0 : -row.TypePar[0]);
    });
    return items;
}

void BackpackPresenter::RefreshView() { View().RefreshView(ShownItems()); }

void BackpackPresenter::OnClickItem(const ItemsStruct& item) {
    if (item.Config->Type == Type::SelectDrop) Close();
    PopUpTools::ShowPopUp(item.Id, true);
}

void BackpackView::OnCreated() {
    CloseOnClick("ActMain/btn_close");
    _list = &Part<engine::List>("ActMain/list_content");
}

void BackpackView::RefreshView(const std::vector<ItemsStruct>& items) {
    _list->ReturnAll();
    for (const ItemsStruct& item : items) {
        const bool isStack = item.Config->Overlay != 0;
        for (int i = 0; i < (isStack ? 1 : item.Num); ++i) AddCell(item, isStack);
    }
    Part("ActMain/text_empty").SetVisible(items.empty());
}

void BackpackView::SetItemLabel(engine::UiComponent& cell, const ItemsCfg& item, const ItemLabel& label) {
    SetItemLabel(cell, item.Icon, item.Quality, label);
}

void BackpackView::SetItemLabel(engine::UiComponent& cell, const EquipCfg& equip, ItemLabel label) {
    label.ShowBadge = true;
    label.Num.reset();
    SetItemLabel(cell, equip.Icon, equip.Quality, label);
    constexpr int purple = 4, red = 6;
    if (equip.Quality < purple || equip.Quality > red || equip.QualityLv < 1) return;
    cell.GetController("quality_level").SetIndex(equip.Quality - purple + 1);
    cell.Get("quality_level_text").SetTitle(std::to_string(equip.QualityLv));
}

void BackpackView::SetItemLabel(engine::UiComponent& cell, std::string_view icon, int quality, const ItemLabel& label) {
    cell.Get("equipicon").SetIcon(PathDF::Common + icon);
    cell.Get("bg").SetIcon(PathDF::Common + SimTools::GetFloorQualityBgIcon(quality));
    cell.Get("part_bg").SetVisible(label.ShowBadge);
    if (label.ShowBadge) cell.Get("part_bg").SetIcon(PathDF::Common + SimTools::GetCircleQualityBgIcon(quality));
    cell.Get("level").SetTitle(label.Level != 0 ? Text("EQUIP_LEVEL") + std::to_string(label.Level) : "");
    cell.Get("number").SetTitle(label.Num ? CommonTools::FormatNum(*label.Num) : "");
    cell.GetController("state").SetIndex(label.State);
    cell.GetController("reddot").SetIndex(label.Reddot);
    cell.GetController("green_arrow").SetIndex(label.GreenArrow);
    cell.GetController("info").SetIndex(label.ShowInfo);
    cell.GetController("quality_level").SetIndex(0);
    cell.ClearClick();
    if (label.OnClick) cell.SetClick(label.OnClick);
}

void BackpackView::AddCell(const ItemsStruct& item, bool hasNumber) {
    auto& cell = _list->TakeItem();
    ItemLabel label{.Reddot = CanBeUsed(*item.Config)};
    if (hasNumber) label.Num = item.Num;
    SetItemLabel(cell, *item.Config, label);
    OnClick(cell, &BackpackPresenter::OnClickItem, item);
}

}   // namespace game
