#include "features/ladder/RegisterLadder.h"

#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/scene/ComponentKinds.h"
#include "features/ladder/R7RankTrophyAnimWindow.h"
#include "features/ladder/SeaActionManager.h"
#include "features/ladder/SearchOpponentWindow.h"
#include "framework/ui/UIManager.h"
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
}

}   // namespace game
