/*
 * Shows all trees as buttons with their names, red dots and a star for each slot, and opens the
 * detail window for the one that is tapped. OnCreated collects the buttons once; SetTrees then
 * fills them from the manager's list at each refresh. Button i stands for tree i of that list,
 * both here and in the detail window.
 */
#include "features/progress/tree/DivineTreeWindow.h"

#include "engine/ui/control/Graph.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/progress/tree/DivineTreeManager.h"
#include "features/progress/tree/FruitDisplay.h"
#include "framework/ui/WindowKit.h"
#include "tables/DivineTreeCfg.h"
#include "tables/DivineTreeFruitCfg.h"
#include "ui_common/dialogs/CommonRulesWindow.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"

namespace game {
namespace {

void FillTree(engine::UiComponent& button, const DivineTree& tree, size_t index) {
    button.SetIcon(PathDF::Common + tree.Config()->TreePicture);
    button.Get("text_title").SetTitle(Text(tree.Config()->TreeName));
    button.GetController("reddot").SetIndex(int(DivineTreeManager::Ins().GetTreeRedDotType(tree.Cid)));
    // The effects are numbered from 1, so the tree at index 0 uses eff_Tree_1.
    CommonTools::CreatEffect(button.Get<engine::Graph>("graph"),
                             CommonTools::EffectPath("City/eff_Tree_" + std::to_string(index + 1)), {200, 200, 200});

    auto& stars = button.Get<engine::List>("list_star");
    // Without this, each refresh would add five more stars to those already there.
    stars.ReturnAll();
    const auto fruits = tree.FruitDatas();
    for (int slot = 0; slot < DivineTreeManager::SlotCount; ++slot) {
        const Fruit* fruit = fruits.Get(slot);
        // An empty slot gets the picture for quality 0.
        stars.TakeItem().SetIcon(FruitDisplay::QualityPicture("tree_star_", fruit ? fruit->Config()->Quality : 0));
    }
}

}   // namespace

void DivineTreePresenter::RefreshView() { View().SetTrees(DivineTreeManager::Ins().GetAllTrees()); }

void DivineTreeView::OnCreated() {
    // Stops at the first name that isn't found, so the buttons must be numbered from 0 without
    // gaps.
    for (int i = 0; auto* button = Content()->Child<engine::UiComponent>("isles/btn_tree_" + std::to_string(i)); ++i) {
        _treeButtons.push_back(button);
        OnClick(*button, [i] { ShowWindow<DivineTreeDetailPresenter>(i); });
    }
    _resBar.emplace(Part<engine::UiComponent>("ResBar"));
    _resBar->SetShopCallback([this] { Close(); });
    OnClick("btn_rule", [] { ShowWindow<CommonRulesPresenter>(Text("DivineTree_23"), Text("DivineTree_24")); });
}

void DivineTreeView::SetTrees(const std::vector<const DivineTree*>& trees) {
    for (size_t i = 0; i < _treeButtons.size(); ++i) {
        // Buttons beyond the last tree are hidden, and not filled, as there is no tree to read.
        _treeButtons[i]->SetVisible(i < trees.size());
        if (i < trees.size()) FillTree(*_treeButtons[i], *trees[i], i);
    }
}

}   // namespace game
