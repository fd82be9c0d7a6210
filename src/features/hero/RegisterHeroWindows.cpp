/*
 * Makes the hero windows known to the UI manager and ties the Hero tab to the hero screen.
 * Selecting the tab opens the screen, and opening the screen selects the tab, so the two call each
 * other and the tab's side has to stop the circle.
 */
#include "features/hero/RegisterHeroWindows.h"

#include "features/hero/compose/ComposeWindows.h"
#include "features/hero/detail/CaptainWindow.h"
#include "features/hero/detail/HeroInfoWindow.h"
#include "features/hero/detail/HeroSkillResetWindow.h"
#include "features/hero/screen/HeroLeaderShowWindow.h"
#include "features/hero/screen/HeroRacialBondWindow.h"
#include "features/hero/screen/HeroV2Window.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/MainTagWindow.h"

namespace game {
namespace {

// The screen counts as opened in both cases, so the result is true even if it was there before.
engine::Task<bool> OpenHeroScreen(engine::Args) {
    // When other code opens the hero screen, that selects its tab, which calls this function.
    if (!GetWindow<HeroV2Presenter>()) ShowWindow<HeroV2Presenter>();
    co_return true;
}

}   // namespace

void RegisterHeroWindows() {
    UIManager::Register<HeroV2Presenter>();
    UIManager::Register<HeroInfoPresenter>();
    UIManager::Register<CaptainPresenter>();
    UIManager::Register<HeroSkillResetPresenter>();
    UIManager::Register<HeroRacialBondPresenter>();
    UIManager::Register<HeroLeaderShowPresenter>();
    UIManager::Register<HeroAutoComposeAnimPresenter>();
    UIManager::Register<HeroComposeResultPresenter>();
    UIManager::Register<MixTipPresenter>();
    // The tab is given the screen's type as its window. The detail and compose windows registered
    // above are not part of it.
    MainTabs::Register(EMainBtnTag::Hero, {.Open = OpenHeroScreen, .Windows = {typeid(HeroV2Presenter)}});
    HeroV2View::OfferToGuide();
    HeroInfoView::OfferToGuide();
}

}   // namespace game
