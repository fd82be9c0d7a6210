/*
 * Shows how full the running piggy bank is and sells it at 100 percent. OnOpened picks the bank's
 * row once, and the click works from that row until the next opening. The order carries the row's
 * id; Delivery reads it back, records the purchase and grants the diamonds, with or without a
 * window. OnPaySuccess then has only the window to close.
 */
#include "features/shop/offers/PiggyBankWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/PiggyBankData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/Graph.h"
#include "features/shop/offers/OfferTools.h"
#include "features/shop/offers/PiggyBankManager.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/PiggyBankCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/UiEffects.h"
#include "ui_common/tools/UiPlaces.h"

namespace game {

using engine::UiComponent;

namespace {

constexpr int full = PiggyBankManager::Full;

// Rounded up to a multiple of ten.
int DiamondsAt(const PiggyBankCfg& bank, int percent) {
    // Counting in hundredths of a diamond keeps the sum in whole numbers. With 100 to 500 diamonds
    // at 33 percent it is 10000 + 13200 = 23200, and the next line turns these 232 diamonds into
    // 240.
    const int hundredths = bank.StartDiamond * full + percent * (bank.FullDiamond - bank.StartDiamond);
    return (hundredths + 999) / 1000 * 10;
}

}   // namespace

bool PiggyBankPresenter::Delivery(const OrderExtData& extData) {
    const std::vector<int> fields = PayTool::ReadNumbers(extData.Ext, 1);
    const auto* bank = fields.empty() ? nullptr : AllRows<PiggyBankCfg>().Find(fields[0]);
    if (!bank) return false;
    // Recorded before the refresh, since the city entry is shown only in the state Ing, which a
    // purchase ends.
    PiggyBankManager::Ins().BuyActivity();
    CityEntries::Refresh("PiggyBank");
    GainDisplay display;
    // The diamonds fly from the pig only if the window is there and its buy button was used since
    // it opened. Otherwise the default display is used.
    if (const auto* window = GetWindow<PiggyBankPresenter>(); window && window->_isBuyClick)
        display = {.FlyFrom = window->View().PigPlace(), .IsUpSpring = true};
    SimDataManager::Ins().ChangeResItemNum(GameConfig::ItemId::Diamond, bank->FullDiamond,
                                           TAEvents::NewResChangeReason::PigGiftReceive, display);
    return true;
}

void PiggyBankPresenter::OnOpened() {
    const auto& data = GetData<PiggyBankData>();
    const bool isRunning = PiggyBankManager::Ins().CheckCurActivityState().State == PiggyBankState::Ing;
    // The row is looked up only for a running bank, because CId may still name an old one.
    _bank = isRunning ? &GetRow<PiggyBankCfg>(data.CId) : nullptr;
    if (_bank) View().SetView(*_bank, data.Schedul);
}

void PiggyBankPresenter::OnUpdate(float) {
    // With no bank to show, the window closes itself, but not before it has loaded.
    if (GetIsLoadDone() && !_bank) Close();
}

void PiggyBankPresenter::OnBuyClick() {
    if (!_bank) return;
    if (GetData<PiggyBankData>().Schedul < full) return SimTools::ShowStringTipHud("PiggyBank_03");
    _isBuyClick = true;
    PayTool::Pay(_bank->PriceId, std::to_string(_bank->ID), *this);
}

void PiggyBankView::OnCreated() {
    CloseOnClick("btn_mask");
    CloseOnClick("Action/btn_close");
    OnClick("Action/btn_yellow", &PiggyBankPresenter::OnBuyClick);
    CommonTools::CreatEffect(Part<engine::Graph>("Action/lightEffect"), CommonTools::EffectPath("City/eff_guangshu"),
                             {120, 120, 120});
    OfferTools::AddStars(Part<engine::Graph>("Action/starEffect"));
}

void PiggyBankView::SetView(const PiggyBankCfg& bank, int percent) {
    auto& button = Part<UiComponent>("Action/btn_yellow");
    button.SetTitle(PayTool::PriceText(bank.PriceId));
    button.SetGreyed(percent != full);
    // The two controllers run opposite ways: at 100 percent hideLight gets 0 and isFull gets 1.
    button.GetController("hideLight").SetIndex(percent != full);

    auto& pig = Part<UiComponent>("Action/PigView");
    const float share = float(percent) / full;
    pig.GetController("isFull").SetIndex(percent == full);
    pig.Get("textBase").SetTitle(std::to_string(bank.StartDiamond));
    pig.Get("textEnd").SetTitle(std::to_string(bank.FullDiamond));
    pig.Get<engine::Loader>("bar_value").SetAmount(share);
    engine::UiObject &label = pig.Get("lab_res"), &bar = pig.Get("bar_bg");
    label.SetTitle(std::to_string(DiamondsAt(bank, percent)));
    // Centres the number on the end of the filled part. A bar at 50 that is 400 wide ends at 150
    // for 25 percent, so a label 60 wide starts at 120.
    label.SetX(bar.X() + bar.Width() * share - label.Width() / 2);
}

engine::Vector2 PiggyBankView::PigPlace() const {
    return CommonTools::GetGObjCenter(Part("Action/PigView/pig_normal"));
}

}   // namespace game
