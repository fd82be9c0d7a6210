#include "app/Features.h"

#include "app/LoadingWindow.h"
#include "app/MainScene.h"
#include "battle/RegisterBattle.h"
#include "battle/core/BattleHooks.h"
#include "data/RegisterData.h"
#include "features/activity/RegisterActivity.h"
#include "features/chess/RegisterChess.h"
#include "features/gm/RegisterGM.h"
#include "features/guide/RegisterGuide.h"
#include "features/hero/RegisterHero.h"
#include "features/ladder/RegisterLadder.h"
#include "features/level/RegisterLevel.h"
#include "features/progress/RegisterProgress.h"
#include "features/pvp/RegisterPvP.h"
#include "features/shop/RegisterShop.h"
#include "features/system/RegisterSystem.h"
#include "features/task/RegisterTasks.h"
#include "framework/RegisterFramework.h"
#include "framework/ZaveDedi.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/scene/SceneManager.h"
#include "net/MatchDataManager.h"
#include "net/sdk/RegisterSdk.h"
#include "ui_common/RegisterUiCommon.h"

namespace game {

void RegisterFeatures() {
    UIManager::Register<LoadingPresenter>();
    RegisterFramework();
    RegisterData();
    GameModuleManager::Register<MatchDataManager>();
    RegisterSdk();
    RegisterUiCommon();
    battle::RegisterBattle();
    battle::BattleHooks::Ins().BackToCity = [](engine::Args args) {
        ZaveDedi::SceneMgr().LoadScene<MainScene>(std::move(args));
    };
    RegisterSystem();
    RegisterGuide();
    RegisterGM();
    RegisterHero();
    RegisterLevel();
    RegisterLadder();
    RegisterChess();
    RegisterPvP();
    RegisterProgress();
    RegisterActivity();
    RegisterTasks();
    RegisterShop();
}

}   // namespace game
