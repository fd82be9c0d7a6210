/*
 * Walks from the city into a battle and back by tapping named buttons and waiting for the next
 * screen. SailOut, ReadTheReport and GoHome follow each other in this order, with Summon and
 * Surrender for the time of the fight. Windows are looked up by name, the board through the
 * current battle.
 */
#include "support/RoadDriver.h"

#include "app/MainScene.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "engine/ui/UiRoot.h"
#include "framework/ZaveDedi.h"
#include "framework/scene/SceneManager.h"
#include "ui_common/popups/FuncPushManager.h"

#include <stdexcept>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;

namespace {

bool IsOpen(std::string_view window) { return ZaveDedi::UIMgr().GetWindowWithName(window) != nullptr; }

// No notice at all counts as not showing.
bool IsShowingTheBoss() {
    const BasePersenter* notice = ZaveDedi::UIMgr().GetWindowWithName("XBossInfo");
    return notice && notice->View().Part("stage").IsVisible();
}

}   // namespace

void RoadDriver::SailOut() {
    Tap("MainLevelWin/btn_challenge");
    // WaitUntil has already recorded the failure; the exception keeps the test from going on
    // without a battle.
    if (!WaitUntil([] { return CurrentBattle() && CurrentBattle()->InBattle(); }, "the fight"))
        throw std::runtime_error("the battle did not begin");
    // The fight may already run while the match window or the boss notice is still up, so both
    // must be gone before the board is tapped.
    WaitUntil([] { return !IsOpen("Match") && !IsShowingTheBoss(); }, "the board");
    Step(0.6s);
}

void RoadDriver::ReadTheReport() {
    Tap("X_BattleReport/btn_next");
    WaitUntil([] { return IsOpen("Settlement"); }, "the settlement");
    Step(1.5s);
}

void RoadDriver::GoHome(const std::string& button) {
    Tap("X_SettlementWin/" + button);
    // IsInCity accepts any scene that has finished loading, so the type of the scene is checked as
    // well.
    WaitUntil([this] { return ZaveDedi::SceneMgr().GetCurScene<MainScene>() && IsInCity(); }, "the city");
    DeclineOffers();
}

void RoadDriver::DeclineOffers() {
    const auto declineOffers = [] {
        // Runs again before each frame of the wait, so a window that is still loading is left for
        // a later round, and one that opens late is caught too.
        for (const char* offer : {"CheckIn", "FirstRecharge", "GiftPackPush", "MonthCard", "AdMonthCard", "Settlement"})
            if (BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(offer); window && window->GetIsLoadDone())
                window->Close();
        return !FuncPushManager::Ins().IsRunning();
    };
    WaitUntil(declineOffers, "the last pop-up");
    Step(0.5s);
}

bool RoadDriver::Summon() {
    const BattleBlock* cell = Battle().GetMapSystem()->GetPriorityBlock(ECamp::Player);
    // A negative result means that the summon isn't possible now; asking first avoids a useless
    // tap.
    if (!cell || Battle().BottomPlayerEntity()->CheckOperation(EBattleOperation::SummonHero, 0, true) < 0) return false;
    // The cell's position is in world units, while Tap wants pixels of the picture.
    const engine::Vector2 place = engine::UiRoot::Get().FromWorld({cell->Pos.x, cell->Pos.y, 0});
    Tap(place.x, place.y);
    Step(0.3s);
    if (!IsOpen("XRoleDetail")) return false;   // a banner was in the way
    Tap("X_RoleDetail/btn_summon");
    Step(0.3s);
    return true;
}

void RoadDriver::Surrender() {
    Tap("X_MainView/btn_surrender");
    Tap("X_SurrenderWin/btn_surrender");
}

MainBattle& RoadDriver::Battle() {
    if (!GameManager::Battle()) throw std::runtime_error("there is no battle");
    return *GameManager::Battle();
}

std::string RoadDriver::TextOf(std::string_view window, std::string_view part) {
    const BasePersenter* open = ZaveDedi::UIMgr().GetWindowWithName(window);
    return open ? open->View().Part(part).Title() : "";
}
