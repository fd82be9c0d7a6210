/*
 * Shows one chest and turns its buttons into an unlock, a payment, a video or a place in the
 * queue. Open draws the contents once; RefreshView picks the page, redraws times and prices, and
 * closes the window when LockedChest finds nothing left to unlock. Only the slot number is kept,
 * and the chest is looked up again when it is needed. The chest bar calls RefreshView as the
 * seconds pass, and the handlers that change a countdown or the queue redraw the bar in turn.
 */
#include "features/progress/chest/TreasureChestDetailWindow.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/items/SimDataManager.h"
#include "engine/ui/control/Graph.h"
#include "features/progress/chest/ChestCountdown.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/progress/chest/TreasureChestWindow.h"
#include "features/shop/ADTool.h"
#include "features/shop/AdvertisementWindow.h"
#include "features/shop/MonthCardTool.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/TASDK.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/UiEffects.h"

namespace game {
namespace {

using Page = ETreasureChestDetailState;

constexpr int chestAdType = 10;

TreasureChestManager& Chests() { return TreasureChestManager::Ins(); }
int SecondsPerVideo() { return DataManager::GlobalInt("R7RankBoxADTime"); }
bool HasDiamondCard() { return MonthCardTool::IsMonthCardValid(MonthCardType::Diamond); }

void RefreshTreasureList() {
    if (auto* bar = GetWindow<TreasureChestPresenter>()) bar->RefreshView();
}

// The chest may have finished, and the window closed, while the video played.
void OnVideoWatched(const std::string& chestUid) {
    // Found by its id, because the slot may be empty or hold another chest by now. A chest that
    // opened in the meantime costs none of the day's videos.
    const int slot = Chests().FindSlot(chestUid);
    if (slot < 0 || Chests().GetChests().Find(slot)->State == ETreasureChestState::Open) return;
    Chests().AddAdCount();
    ChestCountdown::ReduceCountdown(slot, SecondsPerVideo());
    RefreshTreasureList();
    HideWindow<TreasureChestDetailPresenter>();
}

}   // namespace

void TreasureChestDetailPresenter::Open(int slot) {
    _slot = slot;
    Chests().CheckAndResetAdCount();
    if (const TreasureChest* chest = LockedChest()) View().ShowContents(*chest->Config(), slot);
    RefreshView();
}

// Once the chest is open, a video for it would give nothing.
void TreasureChestDetailPresenter::OnClosed() { HideWindow<AdvertisementPresenter>(); }

// Reads the slot afresh on each call, since a pointer kept from before could outlive the chest. A
// chest without a row in RankBoxCfg counts as gone too, so callers can use Config() unchecked.
const TreasureChest* TreasureChestDetailPresenter::LockedChest() const {
    const TreasureChest* chest = Chests().GetChests().Find(_slot);
    return chest && chest->Config() && chest->State != ETreasureChestState::Open ? chest : nullptr;
}

void TreasureChestDetailPresenter::RefreshView() {
    const TreasureChest* chest = LockedChest();
    if (!chest) return Close();
    const int counting = ChestCountdown::CountingSlot();
    // With this window on slot 2, a countdown in slot 2 gives Countdown, one in slot 0 gives
    // Warning, and -1 for no countdown gives Normal.
    const Page page = counting == _slot ? Page::Countdown : counting >= 0 ? Page::Warning : Page::Normal;
    View().ShowState(page, HasDiamondCard(), ChestCountdown::QueuePlace(*chest) >= 0);
    View().ShowTime(*chest->Config(), ChestCountdown::RemainingSeconds(*chest));
}

void TreasureChestDetailPresenter::OnUnlockBtnClick() {
    // Unlock refuses if the chest opened or another countdown began after the page was drawn. The
    // redraw then shows the page that fits, or closes the window.
    if (!ChestCountdown::Unlock(_slot)) return RefreshView();
    SoundManager::Ins().PlaySkill("ChestUnlock");
    RefreshTreasureList();
    Close();
}

void TreasureChestDetailPresenter::OnDiamondBtnClick() {
    const TreasureChest* chest = LockedChest();
    if (!chest) return Close();
    // Read once, so that the price and the cut cover the same seconds. Taking off all of them
    // brings the chest to zero, and ReduceCountdown opens it.
    const int seconds = ChestCountdown::RemainingSeconds(*chest);
    const int price = TreasureChestManager::CalDiamondPrice(seconds);
    if (!SimDataManager::Ins().TrySpend(GameConfig::ItemId::Diamond, price,
                                        TAEvents::NewResChangeReason::TreasureChestConsume))
        return SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
    Chests().EditChest(_slot)->DiamondCount += price;
    ChestCountdown::ReduceCountdown(_slot, seconds);
    SoundManager::Ins().PlaySkill("ChestUnlock");
    RefreshTreasureList();
    Close();
}

void TreasureChestDetailPresenter::OnAdBtnClick() {
    if (!LockedChest()) return Close();
    if (Chests().IsAdMaxCount()) return SimTools::ShowStringTipHud("ad_no_times");
    TreasureChest& chest = *Chests().EditChest(_slot);
    // This counts presses of the button and is reported when the chest is opened. The day's count
    // rises only in OnVideoWatched.
    ++chest.AdCount;
    TASDK::Ins().Track(TAEvents::ButtonClick, TAParams::ButtonClick{"ad_click_rankbox"});
    // Takes a copy of the id, as the callback can run after the chest and this window are gone.
    const auto onWatched = [uid = chest.Uid] { OnVideoWatched(uid); };
    ADTool::CheckOrShowAdConfirmDialog(Text("R7_AD_Tip3"), onWatched, chestAdType);
}

void TreasureChestDetailPresenter::OnVipBtnClick() {
    Close();
    ShowWindow<MonthCardPresenter>();
}

void TreasureChestDetailPresenter::OnQueueBtnClick() {
    const TreasureChest* chest = LockedChest();
    // QueuePlace gives -1 without a valid card, even for a queued chest, so the card is checked
    // before the place decides between adding and removing.
    if (!chest || !HasDiamondCard()) return;
    if (ChestCountdown::QueuePlace(*chest) < 0)
        Chests().AddTreasureToAutoOpenQueue(_slot);
    else
        Chests().RemoveTreasureFromAutoOpenQueue(_slot);
    RefreshView();
    RefreshTreasureList();
}

void TreasureChestDetailView::OfferToGuide() {
    CommonTools::AddGuideButton("TreasureChestDetail", "GetGuideUnlockBtn", "OnGuideUnlockBtnClick", "pop/btn_unlock");
}

void TreasureChestDetailView::OnCreated() {
    // The Show methods reach their parts through this pointer, so they need OnCreated to have run.
    _pop = &Part<engine::UiComponent>("pop");
    CloseOnClick("btn_mask");
    CloseOnClick("pop/btn_close");
    OnClick("pop/btn_unlock", &TreasureChestDetailPresenter::OnUnlockBtnClick);
    OnClick("pop/btn_diamond", &TreasureChestDetailPresenter::OnDiamondBtnClick);
    OnClick("pop/btn_ad", &TreasureChestDetailPresenter::OnAdBtnClick);
    OnClick("pop/btn_vip", &TreasureChestDetailPresenter::OnVipBtnClick);
    OnClick("pop/btn_queue", &TreasureChestDetailPresenter::OnQueueBtnClick);
    CommonTools::CreatEffect(_pop->Get<engine::Graph>("effect"),
                             CommonTools::BattleEffectPath("Battle/effect_baoxiang_star"), {100, 100, 100});
}

void TreasureChestDetailView::ShowContents(const RankBoxCfg& chest, int slot) {
    _pop->GetController("pos_angle").SetIndex(slot);
    _pop->SetIcon(PathDF::Common + chest.Icon);
    _pop->Get("text_rank_level").SetTitle(Text(chest.BoxName[0]));
    _pop->Get("text_chest_name").SetTitle(Text(chest.BoxName[1]));
    _pop->Get("text_coin").SetTitle(std::to_string(chest.NormalReward));
    _pop->Get("text_chip").SetTitle(std::to_string(chest.Num));
    RewardList::FillFromChest(_pop->Get<engine::List>("chip_list"), chest);
}

void TreasureChestDetailView::ShowState(Page state, bool hasCard, bool isQueued) {
    const bool isWaiting = state == Page::Warning;
    // The enum's values are the page indices, so its order has to match the controller's pages.
    _pop->GetController("state").SetIndex(int(state));
    // On the Warning page exactly one of these two is set to 1, by whether the player has the
    // card; on the other pages both are 0.
    _pop->GetController("show_vip_tips").SetIndex(isWaiting && !hasCard);
    _pop->GetController("show_queue").SetIndex(isWaiting && hasCard);
    _pop->Get("btn_queue").SetTitle(Text(isQueued ? "R7_Vip_Tip16" : "R7_Vip_Tip15"));
    _pop->Get("title_warning").SetTitle(Text(isQueued ? "R7_Vip_Tip17" : "R7RankBoxTip3"));
}

void TreasureChestDetailView::ShowTime(const RankBoxCfg& chest, int remainingSeconds) {
    const std::string time = CommonTools::GetRemainFormatTime(remainingSeconds);
    _pop->Get("text_countdown").SetTitle(time);
    // A full wait is shown by the row's own text; once it has been cut or has begun to run, the
    // time itself is shown.
    _pop->Get("title_total_time").SetTitle(remainingSeconds == chest.UnlockTime ? Text(chest.UnlockLanguage) : time);

    auto& video = _pop->Get<engine::UiComponent>("btn_ad");
    const int allowance = Chests().GetAdMaxCount();
    // With 1800 seconds per video, 1500 left gives the first text, and 4000 left gives the second
    // with 30 as its minutes.
    video.SetTitle(SecondsPerVideo() >= remainingSeconds ? Text("R7RankBoxTip4")
                                                         : Text("R7RankBoxTip5", SecondsPerVideo() / 60));
    // With a limit of 5 and 2 videos watched this reads (3/5).
    video.Get("price").SetTitle(engine::Format("({0}/{1})", allowance - Chests().GetAdCount(), allowance));
    video.SetGreyed(Chests().IsAdMaxCount());

    auto& diamonds = _pop->Get<engine::UiComponent>("btn_diamond");
    const int price = TreasureChestManager::CalDiamondPrice(remainingSeconds);
    diamonds.Get("price").SetTitle(std::to_string(price));
    diamonds.GetController("lack").SetIndex(SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Diamond) < price);
}

}   // namespace game
