/*
 * Declares the window that lists all trees: the presenter fetches them at each opening and on
 * request, and the view draws them on its buttons.
 */
#pragma once

#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

namespace game {

class DivineTreeView;
struct DivineTree;

// All divine trees, each on its island.
class DivineTreePresenter final : public PresenterOf<DivineTreeView> {
public:
    void OnOpened() override { RefreshView(); }
    void RefreshView();
};

class DivineTreeView final : public ViewOf<DivineTreePresenter> {
public:
    void SetUIConfig() override { SetConfig("DivineTreeWin", UILayer::BaseWin, CacheTime::Once); }
    void OnCreated() override;
    void SetTrees(const std::vector<const DivineTree*>& trees);

private:
    // In the order of the trees; filled once in OnCreated.
    std::vector<engine::UiComponent*> _treeButtons;
    std::optional<ResourcesBar> _resBar;
};

}   // namespace game
