#pragma once

#include "engine/core/Callback.h"
#include "framework/define/ItemsStruct.h"
#include "framework/ui/Window.h"

#include <optional>
#include <string_view>
#include <vector>

namespace game {

class BackpackView;
struct EquipCfg;

// What a cell of the backpack shows besides its item.
struct ItemLabel {
    int Level = 0;   // 0 hides it
    int State = 0;   // 0 normal, 1 selected, 2 locked
    bool Reddot = false;
    bool GreenArrow = false;
    bool ShowInfo = false;   // the "Equipped" band
    bool ShowBadge = false;
    std::optional<int> Num = {};
    engine::Callback<void()> OnClick = {};   // replaces the cell's earlier action
};

// Shows the player's items other than currencies, heroes and chips. A tap shows an item's details, where it can be
// opened or used.
class BackpackPresenter final : public PresenterOf<BackpackView> {
public:
    void OnOpened() override { RefreshView(); }
    void RefreshView();
    void OnClickItem(const ItemsStruct& item);

    static bool GetShowFromType(const ItemsCfg& item);
    // In the order of the backpack.
    static std::vector<ItemsStruct> ShownItems();
};

class BackpackView final : public ViewOf<BackpackPresenter> {
public:
    void SetUIConfig() override { SetConfig("BackpackWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void RefreshView(const std::vector<ItemsStruct>& items);

    // These fill an <ItemCell>. Equipment always has a badge and never a count.
    static void SetItemLabel(engine::UiComponent& cell, const ItemsCfg& item, const ItemLabel& label);
    static void SetItemLabel(engine::UiComponent& cell, const EquipCfg& equip, ItemLabel label);
    static void SetItemLabel(engine::UiComponent& cell, std::string_view icon, int quality, const ItemLabel& label);

private:
    void AddCell(const ItemsStruct& item, bool hasNumber);

    engine::List* _list = nullptr;
};

}   // namespace game
