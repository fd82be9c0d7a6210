/*
 * Fills a popup with one technology, places it above the button that was tapped, and handles the
 * tap on its buy button. The presenter keeps the technology and the callback from Open until that
 * tap. TechLadder supplies the obstacle that selects the notice and the button states, and checks
 * it again during the purchase, so the callback runs after a successful purchase and not
 * otherwise.
 */
#include "features/progress/tech/TechnologyPopWindow.h"

#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/tools/ClassFuncs.h"

#include <algorithm>

namespace game {
namespace {

constexpr float normalGap = 50, specialGap = 70;

// Only attributes of heroes (1) and of walls (2) have numbers in their texts.
std::string DescriptionOf(const TechnologyCfg& tech) {
    const auto& numbers = tech.DescriptionParam;
    if ((tech.ValueType != 1 && tech.ValueType != 2) || numbers.empty()) return Text(tech.Description);
    // Missing numbers read as 0, so a list with just 5 in it passes 5, 0 and 0 to the text.
    const auto at = [&numbers](size_t index) { return index < numbers.size() ? numbers[index] : 0; };
    return Text(tech.Description, at(0), at(1), at(2));
}

std::string NoticeOf(const TechnologyCfg& tech, TechObstacle obstacle) {
    switch (obstacle) {
        case TechObstacle::Level:
            return Text("Talent_03", tech.UnlockLevel);
        case TechObstacle::Previous:
            return Text("Talent_02");
        case TechObstacle::Price:
            return Text("Tips_item_error_1");
        // Owned and None have no text, and SetPage hides the notice when the text is empty.
        default:
            return {};
    }
}

}   // namespace

void TechnologyPopPresenter::Open(int techId, engine::Vector2 position, engine::Callback<void()> onUnlocked) {
    _tech = &GetRow<TechnologyCfg>(techId);
    _onUnlocked = std::move(onUnlocked);
    View().SetPage(*_tech, TechLadder::FindObstacle(*_tech));
    View().PlaceAbove(position, _tech->Type == 1 ? normalGap : specialGap);
}

void TechnologyPopPresenter::OnUnlockBtnClick() {
    const int item = _tech->Resource[0], price = _tech->Resource[1];
    // A shortage is dealt with before level and order, so the shortage popup can appear even when
    // the level is too low as well. An owned technology skips it, and Buy then refuses it.
    const bool isOwned = TechLadder::FindObstacle(*_tech) == TechObstacle::Owned;
    if (!isOwned && SimDataManager::Ins().GetResItemNum(item) < price) {
        PopUpTools::CheckResLackPop(item, price);
        return;
    }
    Close();
    if (TechLadder::Buy(*_tech) && _onUnlocked) _onUnlocked();
}

void TechnologyPopView::OfferToGuide() {
    CommonTools::AddGuideButton("TechnologyPop", "GetGuideUnlockBtn", "OnGuideUnlockBtnClick", "pop/btn_update");
}

void TechnologyPopView::OnCreated() {
    CloseOnClick("btn_mask");
    OnClick("pop/btn_update", &TechnologyPopPresenter::OnUnlockBtnClick);
}

void TechnologyPopView::SetPage(const TechnologyCfg& tech, TechObstacle obstacle) {
    auto& pop = Part<engine::UiComponent>("pop");
    const std::string notice = NoticeOf(tech, obstacle);
    pop.SetIcon(PathDF::Common + tech.Icon);
    pop.Get("title_name").SetTitle(Text(tech.Name));
    pop.Get("title_desc").SetTitle(DescriptionOf(tech));
    pop.Get("title_disable").SetTitle(notice);
    pop.GetController("status").SetIndex(obstacle == TechObstacle::Owned);
    pop.GetController("showNotice").SetIndex(!notice.empty());

    auto& button = pop.Get<engine::UiComponent>("btn_update");
    const int item = tech.Resource[0], price = tech.Resource[1];
    button.GetController("status").SetIndex(obstacle == TechObstacle::None);
    // Compared apart from the obstacle, because FindObstacle reports a missing level or
    // predecessor before the price.
    button.GetController("lack").SetIndex(SimDataManager::Ins().GetResItemNum(item) < price);
    button.SetIcon(PathDF::Common + GetRow<ItemsCfg>(item).Icon);
    button.Get("num").SetTitle(std::to_string(price));
}

void TechnologyPopView::PlaceAbove(engine::Vector2 position, float gap) {
    engine::UiObject &pop = Part("pop"), &pointer = Part("pop/pointer");
    // Centred on the button but kept inside the content: at x = 100, a popup 300 wide would start
    // at -50 and is moved to 0.
    const float x = std::clamp(position.x - pop.Width() / 2, 0.f, Content()->Width() - pop.Width());
    const float y = position.y - pop.Height() - gap;
    pop.SetPosition(x, std::max(y, 0.f));
    // Undoes that shift, so the pointer still aims at the middle of the button.
    pointer.SetX(position.x - x - pointer.Width() / 2);
    // With y below 0 the popup was pushed down from its place above the button, so the pointer is
    // hidden.
    pointer.SetVisible(y >= 0);
}

}   // namespace game
