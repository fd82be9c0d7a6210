#include "battle/view/XReliveWindow.h"

#include "battle/board/XBackpackManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/view/ViewTools.h"
#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/dialogs/Tips.h"

namespace game::battle {
namespace {

int RelivePrice() { return DataManager::GlobalInt("ReliveDimond"); }

}   // namespace

void XRelivePresenter::Open(engine::Callback<void()> onRelive, engine::Callback<void()> onRefused) {
    _reliveCallBack = std::move(onRelive);
    _closeCallBack = std::move(onRefused);
}

void XRelivePresenter::Ad() {
    if (!XCommonTools::CheckCombatAd()) return Relive();
    OfferAd(Text("AD_WATCH_Rebrith"), _openLife, [this] { Relive(); });
}

void XRelivePresenter::Dimond() {
    using TAEvents::NewResChangeReason::FightRevive;
    if (!SimDataManager::Ins().TrySpend(GameConfig::ItemId::Diamond, RelivePrice(), FightRevive))
        return SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
    Relive();
}

// Each outcome ends the wait for a video at once, so that only the first counts.
void XRelivePresenter::Relive() {
    _openLife.Renew();
    if (_reliveCallBack) _reliveCallBack();
    Close();
    if (auto* battle = dynamic_cast<MainBattle*>(CurrentBattle())) battle->IncReliveCount(-1);
}

void XRelivePresenter::Hide() {
    _openLife.Renew();
    if (_closeCallBack) _closeCallBack();
    Close();
}

void XReliveView::OnCreated() {
    const bool hasAds = XCommonTools::CheckCombatAd();
    Part("ActMain/title_top").SetTitle("[color=#C7CBFE,#7C93EF]" + Text("Fight_Rebirth_01") + "[/color]");
    Part("ActMain/btn_ad").SetTitle(hasAds ? Text("TICKET_AD") : Text("Common_Free"));
    Part("ActMain/btn_ad/n7").SetVisible(hasAds);
    Part("ActMain/btn_diamond").SetVisible(hasAds);
    Part("ActMain/btn_diamond").SetTitle(std::to_string(RelivePrice()));
    OnClick("ActMain/btn_close", &XRelivePresenter::Hide);
    OnClick("ActMain/btn_ad", &XRelivePresenter::Ad);
    OnClick("ActMain/btn_diamond", &XRelivePresenter::Dimond);
    OnClick("ActMain/btn_guideFree", &XRelivePresenter::Relive);
}

}   // namespace game::battle
