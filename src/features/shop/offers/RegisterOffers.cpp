/*
 * Connects the offers to the rest of the game: managers, windows, deliveries, city buttons and the
 * first-recharge pop-up. RegisterOffers is the way in and makes all the registrations. The small
 * functions above it are callbacks for the city entries, which read the current state when they
 * are called, so nothing about an offer is stored here. Deliveries are filed under a purchase type
 * and not under a window.
 */
#include "features/shop/offers/RegisterOffers.h"

#include "data/player/PlayerManager.h"
#include "features/shop/offers/ChapterAchievementWindow.h"
#include "features/shop/offers/DailyGiftPackWindow.h"
#include "features/shop/offers/FirstRechargeWindow.h"
#include "features/shop/offers/FundWindow.h"
#include "features/shop/offers/GetTicketWindow.h"
#include "features/shop/offers/GiftPackPushManager.h"
#include "features/shop/offers/GiftPackPushWindow.h"
#include "features/shop/offers/PiggyBankManager.h"
#include "features/shop/offers/PiggyBankWindow.h"
#include "features/shop/offers/PotatoGiftWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game {

namespace Seller = GameConfig::Purchase::Type;

namespace {

// Joins the two halves of an offer that sells something: its window, and the function that
// delivers orders of the purchase type `forPart`. Registering them together keeps a new window
// from being added without its delivery.
template <class Window>
void RegisterSeller(int forPart, PayTool::Delivery delivery) {
    UIManager::Register<Window>();
    PayTool::RegisterDelivery(forPart, std::move(delivery));
}

// Fits ShowWindow to the callback of a city entry. The arguments are dropped, since these windows
// are opened without any.
template <class Window>
void OpenWindow(engine::Args) {
    ShowWindow<Window>();
}

bool ShowsFirstRecharge() {
    return SystemUnlockManager::Ins().CheckSystemCanShow(PlayerSystemUnlock::FirstRecharge) &&
           PlayerManager::Ins().CheckShowFirstCharge();
}

bool ShowsSpecialGift() {
    return SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::PotatoGift) &&
           PlayerManager::Ins().CheckPotatoGiftShow();
}

// GetRemainTime gives -1 both before the start and after a purchase. HasStarted tells the two
// apart, so a gift the player hasn't opened yet reports NotCounting instead of a time that has run
// out.
int64_t SpecialGiftCountdown() {
    return PotatoGiftPresenter::HasStarted() ? PotatoGiftPresenter::GetRemainTime() : CityEntry::NotCounting;
}

// A bought bank is Expired even if its hours aren't over, so its button isn't shown either.
bool ShowsPiggyBank() { return PiggyBankManager::Ins().CheckCurActivityState().State == PiggyBankState::Ing; }

// GiftPackPushManager registers those of pushed packs.
void RegisterCityEntries() {
    CityEntries::Register({.Id = "FirstRecharge",
                           .Open = OpenWindow<FirstRechargePresenter>,
                           .HasRedDot = FirstRechargePresenter::HasDayToTake,
                           .IsShown = ShowsFirstRecharge,
                           .PlayAnim = true});
    // This entry and the fund's set no IsShown, so they add no condition of their own for being
    // shown.
    CityEntries::Register({.Id = "DailyGiftPack",
                           .Open = OpenWindow<DailyGiftPackPresenter>,
                           .HasRedDot = DailyGifts::ShouldShowMainRedDot});
    // The Id must equal `feature` in PotatoGiftWindow.cpp, which is passed to CityEntries::Refresh
    // after a purchase and on closing.
    CityEntries::Register({.Id = "PotatoGift",
                           .Open = OpenWindow<PotatoGiftPresenter>,
                           .IsShown = ShowsSpecialGift,
                           .RemainSeconds = SpecialGiftCountdown,
                           .PlayAnim = true});
    // PiggyBankPresenter::Delivery refreshes this entry by the same Id, so the two must be changed
    // together.
    CityEntries::Register(
        {.Id = "PiggyBank", .Open = OpenWindow<PiggyBankPresenter>, .IsShown = ShowsPiggyBank, .PlayAnim = true});
    CityEntries::Register({.Id = "Fund", .Open = OpenWindow<FundPresenter>, .HasRedDot = FundTools::CheckRedDot});
}

}   // namespace

void RegisterOffers() {
    GameModuleManager::Register<GiftPackPushManager>();
    GameModuleManager::Register<PiggyBankManager>();
    // This window is registered without a delivery, unlike the sellers below.
    UIManager::Register<GetTicketPresenter>();
    RegisterSeller<GiftPackPushPresenter>(Seller::PushGiftPack, GiftPackPushPresenter::Delivery);
    RegisterSeller<DailyGiftPackPresenter>(Seller::DailyGift, DailyGifts::Delivery);
    RegisterSeller<FirstRechargePresenter>(Seller::FirstRecharge, FirstRechargePresenter::Delivery);
    RegisterSeller<PotatoGiftPresenter>(Seller::PotatoGift, PotatoGiftPresenter::Delivery);
    RegisterSeller<PiggyBankPresenter>(Seller::PigBank, PiggyBankPresenter::Delivery);
    RegisterSeller<ChapterAchievementPresenter>(Seller::ChapterAchievement, ChapterAchievementPresenter::Delivery);
    RegisterSeller<FundPresenter>(Seller::Fund, FundTools::Delivery);
    RegisterCityEntries();
    // CheckPop decides about the pop-up and ShowsFirstRecharge about the city button, so a new
    // condition may have to go into both.
    FuncPushManager::Register({.Window = "FirstRecharge",
                               .PopViewType = EnterGamePopView::FirstRecharge,
                               .PushType = EPushType::OnceDay,
                               .Id = "FirstRecharge",
                               .CheckFunc = FirstRechargePresenter::CheckPop});
}

}   // namespace game
