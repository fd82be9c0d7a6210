/*
 * Lets the player take back the skill points that a captain has spent. Open shows the free resets
 * left, the points spent and the price. Confirming uses up a free reset or takes the diamonds,
 * then resets the points and saves. Both closing and a successful reset end in Finish, which
 * reports the outcome to the caller.
 */
#include "features/hero/detail/HeroSkillResetWindow.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "engine/text/Format.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/detail/HeroUpgrade.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/OfferTexts.h"

#include <algorithm>

namespace game {
namespace {

using GameConfig::ItemId::Diamond;

int Price() { return DataManager::GlobalInt("CaptainSkillPointResetCost"); }

}   // namespace

void HeroSkillResetPresenter::Open(std::shared_ptr<HeroData> captain, engine::Callback<void(bool)> callback) {
    _heroData = std::move(captain);
    _callback = std::move(callback);
    // Without a captain the window closes directly and not through Finish, so the callback doesn't
    // run.
    if (!_heroData) return Close();
    View().SetView(GetFreeResets(), HeroUpgrade::GetSpentPoints(*_heroData), Price(),
                   SimDataManager::Ins().GetResItemNum(Diamond) >= Price());
}

void HeroSkillResetPresenter::OnConfirmBtnClick() {
    // Checked before any payment, so that neither a free reset nor diamonds go on a captain with
    // no points spent.
    if (HeroUpgrade::GetSpentPoints(*_heroData) == 0) return SimTools::ShowStringTipHud("CAPTAIN_NOTHING_TO_RESET");
    // Diamonds are taken only when no free reset is left, because the second condition isn't
    // evaluated otherwise.
    if (GetFreeResets() == 0 &&
        !SimDataManager::Ins().TrySpend(Diamond, Price(), TAEvents::NewResChangeReason::CaptainSkillPointReset))
        return SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
    // Paid resets are counted too. It must be saved together with the points, so SaveData follows
    // both changes.
    ++_heroData->SkillResetCount;
    _heroData->InitSkillPoint();
    HeroSystemManager::Ins().SaveData();
    SoundManager::Ins().Play("SkillReset");
    Finish(true);
}

int HeroSkillResetPresenter::GetFreeResets() const {
    // With 2 free resets and 1 used, 1 is left. After 3 resets the difference is -1, which is
    // raised to 0.
    return std::max(0, DataManager::GlobalInt("CaptainSkillPointResetFreeNum") - _heroData->SkillResetCount);
}

void HeroSkillResetPresenter::Finish(bool wasReset) {
    Close();
    if (_callback) _callback(wasReset);
}

void HeroSkillResetView::OnCreated() {
    OnClick("btn_mask", &HeroSkillResetPresenter::OnCloseBtnClick);
    OnClick("Action/btn_close", &HeroSkillResetPresenter::OnCloseBtnClick);
    OnClick("Action/btn_confirm", &HeroSkillResetPresenter::OnConfirmBtnClick);
}

void HeroSkillResetView::SetView(int freeResets, int skillPoints, int price, bool canPay) {
    Part("Action/text_free_times").SetTitle(Text("R7_Hero_Tip26", freeResets));
    Part("Action/text_skill_point").SetTitle(engine::Format("x{0}", skillPoints));
    auto& confirm = Part<engine::UiComponent>("Action/btn_confirm");
    confirm.GetController("color").SetPage(freeResets > 0 ? "green" : "gold");
    confirm.GetController("currency").SetPage(freeResets > 0 ? "none" : "item");
    // The price turns red if the player can't pay it, but the button still works: the refusal
    // comes from OnConfirmBtnClick.
    confirm.SetTitle(freeResets > 0 ? Text("R7_Hero_Tip28") : RedIfShort(price, !canPay));
}

}   // namespace game
