/*
 * Refines one fruit at a time and stays open, so that the player can go on with the result. Each
 * success runs Open again with the new fruit, which refills the name, the skill, the price and the
 * list of candidates. Closing the window refreshes the tree window if it is open.
 */
#include "features/progress/tree/DivineFruitRefineWindow.h"

#include "data/items/SimDataManager.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/progress/tree/FruitDisplay.h"
#include "framework/ui/WindowKit.h"
#include "tables/DivineTreeFruitCfg.h"
#include "tables/ItemsCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/OfferTexts.h"

namespace game {

void DivineFruitRefinePresenter::Open(int fruitId) {
    _fruit = &GetRow<DivineTreeFruitCfg>(fruitId);
    View().ShowFruit(*_fruit);
}

void DivineFruitRefinePresenter::OnClosed() { DivineTreeDetailPresenter::RefreshIfOpen(); }

void DivineFruitRefinePresenter::OnClickSureBtn() {
    const int result = DivineTreeManager::Ins().Refine(_fruit->ID);
    // 0 means that nothing was refined, and the window keeps the current fruit. Other values are
    // the ID of the new fruit.
    if (result == 0) return SimTools::ShowStringTipHud("Tips_item_error_1");
    Open(result);
    View().Celebrate();
}

void DivineFruitRefineView::OnCreated() {
    _main = &Part<engine::UiComponent>("ActMain");
    CloseOnClick("ActMain/btn_close");
    // The window stays open, so a double tap would pay for a second fruit before the player has seen the first.
    OnLateClick("ActMain/btn_sure", &DivineFruitRefinePresenter::OnClickSureBtn);

    engine::UiObject* skills = &_main->Get("com_allSkill");
    OnClick("ActMain/btn_notice", [skills] { skills->SetVisible(true); });
    // Listens on the whole content, so a touch anywhere outside the skill list closes it, while a
    // touch inside leaves it open.
    Content()->On(engine::UiEvents::TouchBegin, [skills](engine::UiEvent& touch) {
        if (!touch.Initiator->IsInside(*skills)) skills->SetVisible(false);
    });
}

void DivineFruitRefineView::ShowFruit(const DivineTreeFruitCfg& fruit) {
    FruitDisplay::SetFruitCell(_main->Get("lab_fruit"), fruit.ID, 1);
    _main->Get("text_name").SetTitle(Text(fruit.FruitName));
    _main->Get("text_content").SetTitle(FruitDisplay::FruitSkillText(fruit.ID));
    ShowPrice(fruit);

    auto& list = _main->Get<engine::List>("com_allSkill/list");
    list.ReturnAll();
    for (const int id : DivineTreeManager::RefineCandidates(fruit.ID)) {
        engine::UiComponent& item = list.TakeItem();
        item.SetIcon(PathDF::Common + GetRow<DivineTreeFruitCfg>(id).FruitIcon);
        item.SetTitle(FruitDisplay::FruitSkillText(id));
    }
}

void DivineFruitRefineView::ShowPrice(const DivineTreeFruitCfg& fruit) {
    // Refine holds the item's ID and then the amount. An empty one counts as free, and this check
    // keeps the indexing below within bounds.
    const int needed = fruit.Refine.empty() ? 0 : fruit.Refine[1];
    _main->GetController("free").SetIndex(needed == 0);
    if (needed == 0) return;
    const int owned = SimDataManager::Ins().GetResItemNum(fruit.Refine[0]);
    _main->Get("item_icon").SetIcon(PathDF::Common + GetRow<ItemsCfg>(fruit.Refine[0]).Icon);
    // With 3 owned and 5 needed this reads 3/5, and RedIfShort is told that the 3 is too few.
    _main->Get("item_num").SetTitle(engine::Format("{0}/{1}", RedIfShort(owned, owned < needed), needed));
}

void DivineFruitRefineView::Celebrate() {
    engine::Transition& change = _main->GetTransition("refined");
    change.Play();
    // Holds taps for as long as the transition lasts, so the next refining can't start in the
    // middle of it.
    HoldTaps(change.Duration());
    SoundManager::Ins().PlayEft(SoundNameDefine::EquipUpgrade);
}

}   // namespace game
