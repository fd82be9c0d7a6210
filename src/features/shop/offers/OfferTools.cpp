/*
 * Grants bags, places effects and moves panels for the offer windows. The functions keep no state
 * of their own and work on the objects they are given. Positions are converted through the UI's
 * root, so objects under different parents can be lined up.
 */
#include "features/shop/offers/OfferTools.h"

#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "framework/ui/BaseView.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"

namespace game::OfferTools {

using engine::Vector2;

void GrantBag(int bagId, std::string_view reason) {
    ShowRewardStruct reward;
    DropBag::Of(bagId).Roll(reward.RewardDic);
    // A roll that yields nothing opens no pop-up.
    if (!reward.RewardDic.empty()) SimTools::ShowReward(std::move(reward), reason);
}

void AddStars(engine::Graph& holder) {
    CommonTools::CreatEffect(holder, CommonTools::EffectPath("City/eff_xingxing"), {100, 100, 100});
}

void CreatLiuGuangLight(engine::UiComponent& card) {
    const std::string path = CommonTools::EffectPath("City/eff_liuguang");
    CommonTools::CreatEffect(card.Get<engine::Graph>("light1"), path, {100, 100, 100});
    // Negative x and y scales mirror the second light both ways, which equals half a turn.
    CommonTools::CreatEffect(card.Get<engine::Graph>("light2"), path, {-100, -100, 100});
}

void MoveHighlight(engine::UiObject& highlight, const engine::UiObject& tab, bool isAnimated) {
    // Centres the highlight on the tab: with the tab's middle at 300 and a highlight 120 wide, x
    // becomes 240.
    const float x = highlight.Parent()->FromRoot(tab.ToRoot({tab.Width() / 2, 0})).x - highlight.Width() / 2;
    if (isAnimated)
        TweenPosition(highlight, engine::Axis::X, x, 0.2f);
    else
        highlight.SetX(x);
}

engine::Task<> CloseInto(BaseView* view, engine::Ref<engine::UiObject> panel, Vector2 target) {
    view->SetTouchable(false);
    // The position is read before the tween moves the panel, so that it can be restored at the
    // end.
    const Vector2 home = panel->Position(), half{panel->Width() / 2, panel->Height() / 2};
    TweenPosition(*panel, panel->Parent()->FromRoot(target) - half, 0.5f);
    TweenAlpha(view->Part("btn_mask"), 0, 0.5f);
    // This is the longest of the three tweens, so the move and the fade are over before the
    // position is restored.
    co_await TweenScale(*panel, 0, 0.7f);
    // The closed window is kept for a second and may be opened again in that time.
    panel->SetPosition(home);
    view->Close();
}

}   // namespace game::OfferTools
