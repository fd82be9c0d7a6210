/*
 * Shows one fruit with the slots of the tree it belongs to, and attaches it, detaches it or moves
 * on to refining. The presenter holds the fruit, its slot and the mode; the view mirrors the mode
 * in a controller. A tap on attach either finds a slot by itself, refuses and flashes the slot in
 * the way, or switches to ChoosingSlot and waits for a tap on a slot. Attaching, detaching and
 * refining close the window, which clears the selection in the tree window if that is open.
 */
#include "features/progress/tree/DivineFruitDetailWindow.h"

#include "features/progress/tree/DivineFruitRefineWindow.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/progress/tree/FruitDisplay.h"
#include "framework/ui/WindowKit.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/HeroCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/SimTools.h"

namespace game {
namespace {

constexpr int firstHeroInfluence = 100;   // lower values are kinds of heroes

DivineTreeManager& Trees() { return DivineTreeManager::Ins(); }

}   // namespace

void DivineFruitDetailPresenter::Open(int fruitId, std::optional<int> slot) {
    _fruit = &GetRow<DivineTreeFruitCfg>(fruitId);
    // For a spare copy the 0 is just a filler, and the mode tells the two cases apart.
    _attachPos = slot.value_or(0);
    View().ShowFruit(*_fruit, slot.has_value());
    View().ShowSlots(Tree());
    // Set on each opening, so that a ChoosingSlot left from the previous fruit does not carry
    // over.
    SetMode(slot ? Mode::Attached : Mode::Spare);
}

void DivineFruitDetailPresenter::OnClosed() {
    if (auto* tree = GetWindow<DivineTreeDetailPresenter>()) tree->ClearSelection();
}

const DivineTree& DivineFruitDetailPresenter::Tree() const { return *Trees().GetTreeByCid(_fruit->TreeID); }

void DivineFruitDetailPresenter::SetMode(Mode mode) {
    _mode = mode;
    View().SetMode(mode);
}

// Tries the cases in a fixed order: the same fruit is already attached, a fruit with the same
// SkillType is attached, a slot is empty, and last the player chooses which fruit to replace.
void DivineFruitDetailPresenter::OnAttachFruitBtnClick() {
    if (const std::optional<int> slot = Tree().TryGetFruitPosition(_fruit->ID)) return Refuse("DivineTree_17", *slot);
    for (const auto& [slot, other] : Tree().FruitDatas()) {
        if (other->Config()->SkillType != _fruit->SkillType) continue;
        // The first fruit with the same SkillType settles the matter, even if other slots are
        // empty. Against a new fruit of quality 4, one of quality 3 is replaced in its own slot,
        // while one of quality 4 causes a refusal.
        return other->Config()->Quality < _fruit->Quality ? Attach(slot) : Refuse("DivineTree_18", slot);
    }
    // A negative position means that the tree is full.
    if (const int slot = Tree().GetEmptyPos(); slot >= 0) return Attach(slot);
    SetMode(Mode::ChoosingSlot);
}

void DivineFruitDetailPresenter::OnFruitAttachPosClick(int slot) {
    // Slots can be tapped in the other modes too, where a tap must not replace a fruit.
    if (_mode == Mode::ChoosingSlot) Attach(slot);
}

void DivineFruitDetailPresenter::Attach(int slot) {
    Trees().EditTree(_fruit->TreeID).AttachFruit(*Trees().GetFruitByCid(_fruit->ID), slot);
    SoundManager::Ins().PlayEft(SoundNameDefine::EquipUpgrade);
    Close();
}

void DivineFruitDetailPresenter::Refuse(std::string_view tip, int slot) {
    SimTools::ShowStringTipHud(tip);
    View().FlashSlot(slot);
}

void DivineFruitDetailPresenter::OnUnattachFruitBtnClick() {
    // _attachPos has meaning only if Open was given a slot.
    Trees().EditTree(_fruit->TreeID).DetachFruit(_attachPos);
    Close();
}

void DivineFruitDetailPresenter::OnRefineBtnClick() {
    ShowWindow<DivineFruitRefinePresenter>(_fruit->ID);
    Close();
}

void DivineFruitDetailView::OnCreated() {
    _action = &Part<engine::UiComponent>("action");
    CloseOnClick("action/btn_close");
    OnClick("action/btn_equip", &DivineFruitDetailPresenter::OnAttachFruitBtnClick);
    OnClick("action/btn_unload", &DivineFruitDetailPresenter::OnUnattachFruitBtnClick);
    OnClick("action/btn_refine", &DivineFruitDetailPresenter::OnRefineBtnClick);
}

void DivineFruitDetailView::ShowFruit(const DivineTreeFruitCfg& fruit, bool isAttached) {
    // Being attached takes precedence, so a fruit in a slot gets the "attached" page even if it
    // has a Refine price.
    _action->GetController("type").SetPage(isAttached ? "attached" : fruit.Refine.empty() ? "plain" : "refinable");
    if (isAttached) Content()->GetTransition("open").Play();
    _action->Get("loader_title").SetIcon(FruitDisplay::QualityPicture("title_bg_", fruit.Quality));
    _action->Get("text_name").SetTitle(Text(fruit.FruitName));
    _action->Get("text_quality")
        .SetTitle(engine::Format("[color=#{0}]{1}[/color]", std::string(SimTools::GetQualityTextColor(fruit.Quality)),
                                 Text(SimTools::GetQualityKey(fruit.Quality))));
    _action->Get("text_skill").SetTitle(FruitDisplay::FruitSkillText(fruit.ID));
    FruitDisplay::SetFruitCell(_action->Get("lab_fruit"), fruit.ID, 0);
    ShowInfluence(fruit);
}

void DivineFruitDetailView::ShowInfluence(const DivineTreeFruitCfg& fruit) {
    _action->GetController("influenceType").SetIndex(!fruit.Influence.empty());
    auto& list = _action->Get<engine::List>("influence_list");
    // Items from an earlier fruit go back first, or the new ones would be added after them.
    list.ReturnAll();
    for (const int influence : fruit.Influence) {
        engine::UiComponent& item = list.TakeItem();
        if (influence < firstHeroInfluence) {
            // Kinds start at 1 and pages at 0, so kind 1 selects page 0. From 100 on, the value is
            // the ID of a HeroCfg row.
            item.GetController("type").SetIndex(influence - 1);
        } else {
            item.GetController("type").SetPage("hero");
            item.SetIcon(PathDF::Common + GetRow<HeroCfg>(influence).HeroIcon);
        }
    }
}

void DivineFruitDetailView::ShowSlots(const DivineTree& tree) {
    auto& list = _action->Get<engine::List>("fruit_list");
    list.ReturnAll();
    const auto fruits = tree.FruitDatas();
    // Takes one item per slot, empty ones included, so that an item's index equals its slot
    // number. FlashSlot depends on this.
    for (int slot = 0; slot < DivineTreeManager::SlotCount; ++slot) {
        engine::UiComponent& item = list.TakeItem();
        const Fruit* fruit = fruits.Get(slot);
        // Set before the check for an empty slot, so that items without a fruit get their handler
        // too.
        OnClick(item, &DivineFruitDetailPresenter::OnFruitAttachPosClick, slot);
        item.GetController("isHasFruit").SetIndex(fruit != nullptr);
        if (!fruit) continue;
        item.SetIcon(PathDF::Common + fruit->Config()->FruitIcon);
        item.SetTitle(FruitDisplay::FruitSkillText(fruit->Cid));
        item.Get("bg_fruit").SetIcon(FruitDisplay::QualityPicture("mosaic_", fruit->Config()->Quality));
    }
}

void DivineFruitDetailView::SetMode(DivineFruitDetailPresenter::Mode mode) {
    // The controller's pages must stand in the order of the Mode values, since the number is
    // passed on directly.
    _action->GetController("mode").SetIndex(int(mode));
}

void DivineFruitDetailView::FlashSlot(int slot) {
    engine::UiObject* item = _action->Get<engine::List>("fruit_list").ItemAt(slot);
    static_cast<engine::UiComponent*>(item)->GetTransition("flash").Play();
}

}   // namespace game
