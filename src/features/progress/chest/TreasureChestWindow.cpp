/*
 * Draws the bar of chest slots and, once a second, drives the countdowns behind it. OnUpdate waits
 * for the clock to change; OnTick then lets ChestCountdown open what has finished, and redraws the
 * bar and the detail window if there is one. The view keeps no chest data: FillSlot reads it from
 * TreasureChestManager each time. A click collects an open chest, or else shows the detail window.
 */
#include "features/progress/chest/TreasureChestWindow.h"

#include "features/progress/chest/ChestCountdown.h"
#include "features/progress/chest/TreasureChestDetailWindow.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/CommonTools.h"

namespace game {
namespace {

constexpr int queuedPage = 4;   // the pages before it are the states of a chest

TreasureChestManager& Chests() { return TreasureChestManager::Ins(); }

}   // namespace

void TreasureChestPresenter::OnUpdate(float) {
    // Compares for inequality, so a clock set back brings a tick as well.
    if (CommonTools::GetUtcTimeStamp() != _shownSecond) OnTick();
}

void TreasureChestPresenter::OnTick() {
    _shownSecond = CommonTools::GetUtcTimeStamp();
    // The video count and the chest states are brought up to date before anything is drawn. The
    // detail window then closes itself if its chest has just opened.
    Chests().CheckAndResetAdCount();
    ChestCountdown::OpenFinishedChests();
    RefreshView();
    if (auto* detail = GetWindow<TreasureChestDetailPresenter>(); detail && detail->GetIsLoadDone())
        detail->RefreshView();
}

void TreasureChestPresenter::RefreshView() { View().ShowSlots(); }

void TreasureChestPresenter::OnChestItemClick(int slot) {
    // CollectChest refuses a chest that isn't open, which leads to its detail window instead; a
    // click on an empty slot does nothing.
    if (Chests().CollectChest(slot)) return RefreshView();
    if (Chests().GetChests().Has(slot)) ShowWindow<TreasureChestDetailPresenter>(slot);
}

void TreasureChestView::OfferToGuide() {
    // New chests take the lowest free slot, so a player without chests gets the first one in slot
    // 0. The callbacks copy this lambda because they can be called after the function has
    // returned.
    const auto firstSlot = [](BaseView& view) { return &static_cast<TreasureChestView&>(view).Slot(0); };
    CommonTools::AddClassFunc("TreasureChest", "GetGuideChestBtn",
                              [=](BaseView& view, const engine::Args&) { return firstSlot(view)->Child("guide"); });
    CommonTools::AddClassFunc("TreasureChest", "GetGuideReadyChest", [=](BaseView& view, const engine::Args&) {
        return firstSlot(view)->Child("guide_ready");
    });
    CommonTools::AddClassFunc("TreasureChest", "OnGuideChestBtnClick", [=](BaseView& view, const engine::Args&) {
        firstSlot(view)->FireClick();
        return engine::Value();
    });
}

void TreasureChestView::OnCreated() {
    _slots = &Part<engine::List>("list_chest");
    // The items have to exist before their clicks can be bound.
    _slots->SetCount(TreasureChestManager::MAX_CHEST_COUNT);
    for (int slot = 0; slot < _slots->Count(); ++slot)
        OnClick(Slot(slot), &TreasureChestPresenter::OnChestItemClick, slot);
}

engine::UiComponent& TreasureChestView::Slot(int slot) const {
    return static_cast<engine::UiComponent&>(*_slots->ItemAt(slot));
}

void TreasureChestView::ShowSlots() {
    for (int slot = 0; slot < _slots->Count(); ++slot) FillSlot(slot, Slot(slot));
}

void TreasureChestView::FillSlot(int slot, engine::UiComponent& item) {
    const TreasureChest* chest = Chests().GetChests().Find(slot);
    const RankBoxCfg* row = chest ? chest->Config() : nullptr;
    engine::Controller& state = item.GetController("state");
    if (!row) return state.SetIndex(int(ETreasureChestState::Empty));

    const int place = ChestCountdown::QueuePlace(*chest);
    const int seconds = ChestCountdown::RemainingSeconds(*chest);
    const std::string time = CommonTools::GetRemainFormatTime(seconds);
    // A queued chest is still in state Normal, so its place in the queue has to decide the page
    // first.
    state.SetIndex(place >= 0 ? queuedPage : int(chest->State));
    item.SetIcon(PathDF::Common + row->Icon);
    item.Get("text_chest_name").SetTitle(Text(row->BoxName[0]));
    item.Get("text_total_time").SetTitle(seconds == row->UnlockTime ? Text(row->UnlockLanguage) : time);
    item.Get("text_countdown").SetTitle(place >= 0 ? Text("R7_Vip_Tip17") : time);
    item.Get("text_idx").SetTitle(std::to_string(place + 1));
    item.Get("text_diamond_price").SetTitle(std::to_string(TreasureChestManager::CalDiamondPrice(seconds)));
    item.Get("group_ad").SetVisible(!Chests().IsAdMaxCount());

    // The bar is redrawn each second, and a hop already under way must not start over.
    engine::Transition& hop = item.GetTransition("ready");
    if (chest->State != ETreasureChestState::Open)
        hop.Stop();
    else if (!hop.IsPlaying())
        hop.Play(-1);
}

}   // namespace game
