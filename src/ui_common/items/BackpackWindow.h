#pragma once

#include "framework/define/ItemsStruct.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class BackpackView;

// All that the player carries and that isn't money, a hero or part of one. A tap tells about a thing, and there it can
// be opened or used.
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

private:
    void AddCell(const ItemsStruct& item, bool hasNumber);

    engine::List* _list = nullptr;
};

}   // namespace game
