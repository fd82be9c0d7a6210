/*
 * Shows one divine tree with its slots, skills and spare fruits, and handles paging, tab switches,
 * fruit selection and the way to the mix window. The presenter holds just the tree's index and the
 * selected fruit's id; RefreshView reads the rest anew from DivineTreeManager and pushes it to the
 * view's Show methods. Clicks that touch this state go from the view to the presenter, which
 * changes the state first and redraws afterwards. Leaving a tree, by paging or by closing the
 * window, clears its marks of new fruits.
 */
#include "features/progress/tree/DivineTreeDetailWindow.h"

#include "engine/math/Random.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "features/progress/tree/DivineFruitDetailWindow.h"
#include "features/progress/tree/DivineFruitMixWindow.h"
#include "features/progress/tree/FruitDisplay.h"
#include "framework/ui/WindowKit.h"
#include "tables/DivineTreeCfg.h"
#include "tables/DivineTreeFruitCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"

namespace game {
namespace {

using engine::List;
using engine::UiComponent;

constexpr int slotCount = DivineTreeManager::SlotCount;

DivineTreeManager& Trees() { return DivineTreeManager::Ins(); }

// Keeps the existing items, so that a refresh doesn't interrupt a tap or an animation.
template <class Fill>
void FillList(List& list, size_t count, Fill fill) {
    // SetCount comes first, so that ItemAt finds an item for each index below the count. Kept
    // items still carry what an earlier fill put on them, so `fill` has to reset whatever may have
    // changed, such as a click handler. The cast is unchecked: the list's items must be
    // components.
    list.SetCount(int(count));
    for (int i = 0; i < int(count); ++i) fill(i, static_cast<UiComponent&>(*list.ItemAt(i)));
}

// Of the trees from `first` to before `end`.
ERedDotType CombinedRedDot(int first, int end) {
    // Reddot outranks New although its number is lower (1 against 2), so a plain maximum would
    // give the wrong result. New, Hide, Reddot give Reddot; New, Hide give New. An empty range,
    // such as the one left of tree 0, gives Hide.
    ERedDotType combined = ERedDotType::Hide;
    for (int index = first; index < end; ++index) {
        const ERedDotType type = Trees().GetTreeRedDotType(Trees().GetTreeByIdx(index).Cid);
        if (type == ERedDotType::Reddot) return type;
        if (type == ERedDotType::New) combined = type;
    }
    return combined;
}

void FillTree(UiComponent& item, const DivineTree& tree) {
    item.SetIcon(PathDF::Common + tree.Config()->TreePicture);
    CommonTools::CreatEffect(item.Get<engine::Graph>("graph"), CommonTools::EffectPath("City/divinetree_effect"),
                             {200, 200, 200});
    const auto fruits = tree.FruitDatas();
    for (int slot = 0; slot < slotCount; ++slot) {
        auto& picture = item.Get<UiComponent>("btn_fruit_" + std::to_string(slot));
        engine::Transition& flash = picture.GetTransition("flash");
        const Fruit* fruit = fruits.Get(slot);
        // The item may have shown a fruit here before, so an empty slot is hidden and its flash
        // stopped.
        picture.SetVisible(fruit);
        if (!fruit) {
            flash.Stop();
            continue;
        }
        picture.SetIcon(FruitDisplay::QualityPicture("tree_fruit_", fruit->Config()->Quality));
        // A flash that is already running is left alone, so a refresh doesn't start it over. The
        // random number differs from fruit to fruit, which keeps the flashes out of step.
        if (!flash.IsPlaying()) flash.Play(-1, 0, {}, engine::SharedRandom().Range(0.f, 1.9f));
    }
}

}   // namespace

void DivineTreeDetailPresenter::RefreshIfOpen() {
    if (auto* window = GetWindow<DivineTreeDetailPresenter>()) window->RefreshView();
}

void DivineTreeDetailPresenter::Open(int treeIndex) {
    // The index must be set before ClearSelection, which redraws at once for that tree. An index
    // outside GetAllTrees throws in GetTreeByIdx.
    _currentTreeIdx = treeIndex;
    ClearSelection();
}

void DivineTreeDetailPresenter::OnClosed() {
    // The flags go first, because RefreshReddot has the dots worked out from them. The current
    // tree is enough here: TurnPage has cleared the flags of those left earlier.
    ClearNewFlags();
    Trees().RefreshReddot();
}

void DivineTreeDetailPresenter::ClearNewFlags() {
    for (const Fruit* fruit : Trees().GetAllFruitsByTreeCid(Tree().Cid)) Trees().ClearNew(fruit->Cid);
}

void DivineTreeDetailPresenter::RefreshView() {
    const DivineTree& tree = Tree();
    std::vector<FruitItem> spare = DivineTreeManager::Fruit2FruitItem(tree, Trees().GetAllFruitsByTreeCid(tree.Cid));
    // A fruit that can be attached shows that mark even if it is also new.
    for (FruitItem& item : spare)
        item.RedDot = item.Fruit->CanAttach() ? ERedDotType::Reddot
                      : item.Fruit->New       ? ERedDotType::New
                                              : ERedDotType::Hide;

    const std::vector<const DivineTree*> all = Trees().GetAllTrees();
    View().ShowTrees(all, _currentTreeIdx);
    View().ShowSlots(tree);
    View().ShowSkills(tree);
    View().ShowFruits(spare, _selectedFruitId);
    // With index 2 open among five trees, the left dot covers the trees 0 and 1, and the right one
    // 3 and 4.
    View().ShowRedDots(Trees().GetTreeRedDotType(tree.Cid), CombinedRedDot(0, _currentTreeIdx),
                       CombinedRedDot(_currentTreeIdx + 1, int(all.size())), Trees().CheckMix(tree));
}

void DivineTreeDetailPresenter::TurnPage(int step) {
    const int index = _currentTreeIdx + step;
    if (index < 0 || index >= int(Trees().GetAllTrees().size())) return;
    // ClearNewFlags works on Tree(), so it has to run before the index changes. Afterwards it
    // would clear the flags of the tree that is about to be shown, before the player has seen
    // them.
    ClearNewFlags();
    _currentTreeIdx = index;
    RefreshView();
}

void DivineTreeDetailPresenter::OnFruitTabClick() {
    View().SwitchType(DivineTreeDetailView::Tab::Fruits);
    ClearNewFlags();
}

void DivineTreeDetailPresenter::OnClickMixBtn() {
    // ProposeMix draws the results at random, so this very proposal is handed to the window; a
    // second call could give other fruits. An empty result means that no mix is possible now.
    const FruitMix mix = Trees().ProposeMix(Tree());
    if (mix.Result.empty()) return SimTools::ShowStringTipHud("DivineTree_19");
    ShowWindow<DivineFruitMixPresenter>(mix);
}

void DivineTreeDetailPresenter::OnClickFruitItem(int fruitId) {
    // A second tap on the selected fruit deselects it.
    if (fruitId == _selectedFruitId) return CancelSelectFruit();
    Trees().ClearNew(fruitId);
    ShowWindow<DivineFruitDetailPresenter>(fruitId);
    _selectedFruitId = fruitId;
    RefreshView();
}

void DivineTreeDetailPresenter::OnClickAttachFruitItem(int fruitId, int slot) {
    // Passes the slot as well, and leaves the selection in the list of spare fruits as it is.
    ShowWindow<DivineFruitDetailPresenter>(fruitId, slot);
}

void DivineTreeDetailPresenter::CancelSelectFruit() {
    HideWindow<DivineFruitDetailPresenter>();
    ClearSelection();
}

void DivineTreeDetailPresenter::ClearSelection() {
    _selectedFruitId = 0;
    RefreshView();
}

void DivineTreeDetailView::OnCreated() {
    CloseOnClick("btn_return");
    OnClick("btn_left", &DivineTreeDetailPresenter::TurnPage, -1);
    OnClick("btn_right", &DivineTreeDetailPresenter::TurnPage, 1);
    // This tab goes through the presenter because it also clears the new flags; the other one
    // changes nothing but the view.
    OnClick("btn_fruit", &DivineTreeDetailPresenter::OnFruitTabClick);
    OnClick("btn_tree", [this] { SwitchType(Tab::Tree); });
    OnClick("FruitEquipCom/btn_mix", &DivineTreeDetailPresenter::OnClickMixBtn);
}

void DivineTreeDetailView::OnOpened() {
    SwitchType(Tab::Fruits);
    engine::UiRoot::Get().On(engine::UiEvents::TouchBegin, _openLife,
                             [this](engine::UiEvent& touch) { OnTouch(touch.Initiator); });
}

// A touch beside the fruit's window and the fruit list ends the selection.
void DivineTreeDetailView::OnTouch(const engine::UiObject* target) {
    const auto* fruitWindow = GetWindow<DivineFruitDetailPresenter>();
    if (!fruitWindow) return;
    // Touches in the list are left to OnClickFruitItem. If the touch on the selected fruit 101
    // ended the selection here, the click that follows would compare 101 with 0 and select the
    // fruit again instead of deselecting it. A touch without a target counts as outside.
    const bool isInside = target && (target->IsInside(fruitWindow->View().Part("action")) ||
                                     target->IsInside(Part("FruitEquipCom/list_fruit")));
    if (!isInside) Presenter().CancelSelectFruit();
}

void DivineTreeDetailView::SwitchType(Tab tab) {
    // The enum's order has to match the controller's pages: Fruits is 0, Tree is 1.
    Content()->GetController("type").SetIndex(int(tab));
    TweenPosition(Part("img_btn_bg"), Part(tab == Tab::Tree ? "btn_tree" : "btn_fruit").Position(), 0.2f);
}

void DivineTreeDetailView::ShowTrees(const std::vector<const DivineTree*>& trees, int current) {
    FillList(Part<List>("list_tree"), trees.size(),
             [&trees](int i, UiComponent& item) { FillTree(item, *trees[size_t(i)]); });
    ScrollToTree(current);
    SetTreeName(*trees[size_t(current)]);
    Part("group_left").SetVisible(current > 0);
    // At the last tree there is nothing to the right: with three trees and current 2, 3 < 3 is
    // false.
    Part("group_right").SetVisible(current + 1 < int(trees.size()));
}

void DivineTreeDetailView::SetTreeName(const DivineTree& tree) {
    Part("text_title").SetTitle(Text(tree.Config()->TreeName));
}

void DivineTreeDetailView::ScrollToTree(int index) {
    Part<List>("list_tree").ScrollTo(index, Presenter().GetIsLoadDone(), true);
}

void DivineTreeDetailView::ShowSlots(const DivineTree& tree) {
    const auto fruits = tree.FruitDatas();
    FillList(Part<List>("list_equip_fruit"), slotCount, [&](int slot, UiComponent& item) {
        const Fruit* fruit = fruits.Get(slot);
        item.GetController("state").SetIndex(!fruit);
        // The item is kept between refreshes, so an emptied slot must drop the handler for the
        // fruit it held before.
        if (!fruit) return item.ClearClick();
        item.SetIcon(PathDF::Common + fruit->Config()->FruitIcon);
        item.Get("bg").SetIcon(FruitDisplay::QualityPicture("mosaic_", fruit->Config()->Quality));
        OnClick(item, &DivineTreeDetailPresenter::OnClickAttachFruitItem, fruit->Cid, slot);
    });
}

void DivineTreeDetailView::ShowSkills(const DivineTree& tree) {
    const DivineTreeCfg& row = *tree.Config();
    FillList(Part<List>("skills/page/list_tree_skill"), row.SkillUnlock.size(), [&](size_t step, UiComponent& item) {
        // Each condition is a pair of a minimum quality and a number of fruits. For {3, 2} and
        // attached qualities 2, 3 and 4, held is 2 and needed is 2, so the step is active and gets
        // page 0; page 1 is for locked steps.
        const int held = DivineTreeManager::CountAttached(tree, row.SkillUnlock[step][0]);
        const int needed = row.SkillUnlock[step][1];
        item.GetController("enable").SetIndex(held < needed);
        // SkillUnlockIcon and SkillID are read by the same step, so they need an entry for each
        // one in SkillUnlock.
        item.SetIcon(PathDF::Common + row.SkillUnlockIcon[step]);
        item.Get("text_num").SetTitle(engine::Format("{0}/{1}", held, needed));
        item.Get("text_desc").SetTitle(FruitDisplay::SkillText(row.SkillID[step][0]));
    });

    const auto fruits = tree.FruitDatas();
    FillList(Part<List>("skills/page/list_fruit_skill"), slotCount, [&](int slot, UiComponent& item) {
        const Fruit* fruit = fruits.Get(slot);
        item.GetController("enable").SetIndex(!fruit);
        if (!fruit) return;
        item.Get("text_desc").SetTitle(FruitDisplay::FruitSkillText(fruit->Cid));
        // The count of 0 keeps the number off the cell, as a slot holds a single fruit.
        FruitDisplay::SetFruitCell(item.Get("fruit"), fruit->Cid, 0);
    });
}

void DivineTreeDetailView::ShowFruits(const std::vector<FruitItem>& fruits, int selectedId) {
    Part("FruitEquipCom/text_empty").SetVisible(fruits.empty());
    FillList(Part<List>("FruitEquipCom/list_fruit"), fruits.size(), [&](size_t i, UiComponent& item) {
        const FruitItem& spare = fruits[i];
        FruitDisplay::SetFruitCell(item.Get("loader"), spare.Fruit->Cid, spare.ShowNum);
        item.GetController("attached").SetIndex(spare.IsAttach);
        item.GetController("reddot").SetIndex(int(spare.RedDot));
        // A selectedId of 0 means no selection, so no item is marked.
        item.GetController("selected").SetIndex(spare.Fruit->Cid == selectedId);
        OnClick(item, &DivineTreeDetailPresenter::OnClickFruitItem, spare.Fruit->Cid);
    });
}

void DivineTreeDetailView::ShowRedDots(ERedDotType own, ERedDotType left, ERedDotType right, bool canMix) {
    Part<UiComponent>("btn_fruit").GetController("state").SetIndex(int(own));
    Content()->GetController("left_reddot").SetIndex(int(left));
    Content()->GetController("right_reddot").SetIndex(int(right));
    // The bool picks the page: 0 without a mark, 1 with one.
    Part<UiComponent>("FruitEquipCom/btn_mix").GetController("reddot").SetIndex(canMix);
}

void DivineTreeDetailView::SetTreeTabRedDot(ERedDotType type) {
    Part<UiComponent>("btn_tree").GetController("state").SetIndex(int(type));
}

}   // namespace game
