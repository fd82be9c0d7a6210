/*
 * Gets through the tutorial by tapping whatever asks for a tap at the moment. Follow closes open
 * offers and then makes at most one tap; FollowUntil repeats it every 0.1 s of game time until the
 * condition holds. ShownStep reads the guide window, and Follow uses it to decide whether a tap on
 * the mask is due.
 */
#include "support/GuideDriver.h"

#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/ui/UiRoot.h"
#include "features/guide/GuideWindow.h"
#include "framework/define/CommonConfig.h"
#include "framework/scene/SceneManager.h"
#include "support/daily/Screen.h"
#include "tables/GuideConfigCfg.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

// The order counts: Follow takes the first that can be tapped.
constexpr const char* waysOn[] = {
    "GuideWin/action_btn",           "StoryWin/btn_mask",     "X_BattleReport/btn_next",
    "X_SettlementWin/btn_exit",      "FuncUnlockWin/mask",    "SeniorRewardWin/action",
    "ProsperityUpgradeWin/btn_mask", "RewardPopWin/btn_mask", "ChapterInterludeWin/btn_mask"};

constexpr const char* offers[] = {"CheckIn", "FirstRecharge", "GiftPackPush", "MonthCard", "AdMonthCard"};

bool CanTap(const char* name) { return engine::UiRoot::Get().FindTapPlace(name).has_value(); }

}   // namespace

// No frame has run yet.
GuideDriver::GuideDriver(std::filesystem::path device) : RoadDriver(std::move(device)) {
    CommonConfig::Ins().HasIntroductions = true;
    CommonConfig::Ins().isGuide = true;
}

bool GuideDriver::Follow() {
    for (const char* offer : offers)
        if (BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(offer)) window->Close();
    const char* const* found = std::ranges::find_if(waysOn, CanTap);
    const char* name = found != std::end(waysOn) ? *found : nullptr;
    // Comes last, for a step that offers no button: the mask is tapped only while the tag text is
    // visible.
    if (!name && ShownStep() && Find<GuidePresenter>()->View().Part("tagText").IsVisible()) name = "GuideWin/btn_mask";
    if (!name || !CanTap(name)) return false;
    if (BeforeTap) BeforeTap();
    // BeforeTap is the test's own code and may have changed the screen, so the place is looked up
    // again. Follow returns true even if the tap is then dropped.
    if (CanTap(name)) Tap(name);
    return true;
}

bool GuideDriver::FollowUntil(const std::function<bool()>& condition) {
    if (!WaitUntil([] { return engine::Host::Ins().Get<SceneManager>() && ZaveDedi::SceneMgr().CurScene(); },
                   "a scene"))
        return false;
    // The five minutes start only after the wait for a scene, which has its own limit of 30 s.
    for (const double end = engine::Clock::UnscaledTime() + 300; !condition(); Step(0.1s)) {
        if (engine::Clock::UnscaledTime() > end || engine::App::IsQuitting()) {
            ADD_FAILURE() << "the player is stuck; step " << ShownStep() << "; open: " << screen::OpenWindows();
            return false;
        }
        // Checked right after the tap, so that the game doesn't play another 0.1 s past the
        // moment.
        if (Follow() && condition()) break;
    }
    return true;
}

int GuideDriver::ShownStep() {
    const GuidePresenter* guide = Find<GuidePresenter>();
    if (!guide || !guide->Step() || guide->View().IsCovered()) return 0;
    const bool isShown =
        guide->View().Part("speak_group").IsVisible() || guide->View().Part("action_group").IsVisible();
    return isShown ? guide->Step()->ID : 0;
}

bool GuideDriver::IsRecorded(int stepId) { return GetData<PlayerDB>().CheckConditionGuideId(stepId); }
