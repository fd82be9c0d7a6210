#include "features/ladder/RegisterLadder.h"

#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/scene/ComponentKinds.h"
#include "features/ladder/BattleLogWindow.h"
#include "features/ladder/LadderHooks.h"
#include "features/ladder/R7RankTrophyAnimWindow.h"
#include "features/ladder/R7RankWindow.h"
#include "features/ladder/SeaActionManager.h"
#include "features/ladder/SearchOpponentWindow.h"
#include "features/ladder/season/RegisterSeason.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game {

void RegisterLadder() {
    engine::ComponentKinds::Add<SeaActionManager>();
    UIManager::Register<SearchOpponentPresenter>();
    UIManager::Register<R7RankTrophyAnimPresenter>();
    FuncPushManager::Register({.Window = "R7RankTrophyAnim",
                               .PopViewType = EnterGamePopView::TrophyChange,
                               .CheckFunc = [] { return GetData<PlayerDB>().CupAddNum != 0; },
                               .OnFinalized = [] { SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState(); }});

    UIManager::Register<BattleLogPresenter>();
    CityEntries::Register({.Id = "CombatLog", .List = ECityListType::RightTop, .Open = [](engine::Args) {
                               BattleLogPresenter::OpenOrTell();
                           }});

    RegisterSeason();
    UIManager::Register<R7RankPresenter>();
    R7RankView::OfferToGuide();
    LadderHooks::Ins().GetRankCabGetReward = R7RankTools::GetRankCabGetReward;
}

}   // namespace game
