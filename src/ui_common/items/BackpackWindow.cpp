#include "ui_common/items/BackpackWindow.h"

#include "data/items/SimDataManager.h"
#include "engine/core/StableSort.h"
#include "engine/core/Wait.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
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

void BackpackView::AddCell(const ItemsStruct& item, bool hasNumber) {
    auto& cell = _list->TakeItem();
    cell.Get("equipicon").SetIcon(PathDF::Common + item.Config->Icon);
    cell.Get("bg").SetIcon(PathDF::Common + SimTools::GetFloorQualityBgIcon(item.Config->Quality));
    cell.Get("number").SetTitle(hasNumber ? CommonTools::FormatNum(item.Num) : "");
    cell.GetController("reddot").SetIndex(CanBeUsed(*item.Config));
    OnClick(cell, &BackpackPresenter::OnClickItem, item);
}

}   // namespace game
