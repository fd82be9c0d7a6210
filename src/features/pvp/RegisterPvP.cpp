/*
 * Connects the arena to the game by registering its manager, its three windows and its entry in
 * the city.
 */
#include "features/pvp/RegisterPvP.h"

#include "features/pvp/PvPManager.h"
#include "features/pvp/PvPSeasonWindows.h"
#include "features/pvp/PvPWindow.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/CityEntries.h"

namespace game {

// The entry's Id must stay the same as the one that PvPPresenter::OnClosed refreshes. The red dot
// is asked from the manager on demand, so it needs no update of its own here.
void RegisterPvP() {
    GameModuleManager::Register<PvPManager>();
    UIManager::Register<PvPPresenter>();
    UIManager::Register<PvPSeasonRewardPresenter>();
    UIManager::Register<PvPSeasonSettlementPresenter>();
    // The button stays hidden, since the arena has no battle.
    CityEntries::Register({.Id = "PVP",
                           .List = ECityListType::PvP,
                           .Open = [](engine::Args) { ShowWindow<PvPPresenter>(); },
                           .HasRedDot = [] { return PvPManager::Ins().CheckRedDot(); },
                           .IsShown = [] { return false; },
                           .TitleKey = "PVPFunctionName"});
}

}   // namespace game
