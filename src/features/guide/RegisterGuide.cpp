#include "features/guide/RegisterGuide.h"

#include "battle/core/BattleHooks.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideWindow.h"
#include "features/guide/StoryManager.h"
#include "features/guide/StoryWindow.h"
#include "features/ladder/LadderHooks.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/popups/FuncPushManager.h"

namespace game {

void RegisterGuide() {
    GameModuleManager::Register<GuideManager>();
    GameModuleManager::Register<StoryManager>();
    UIManager::Register<GuidePresenter>();
    UIManager::Register<GuideBgPresenter>();
    UIManager::Register<StoryPresenter>();

    battle::BattleHooks& battle = battle::BattleHooks::Ins();
    battle.CheckSystemGuide = GuideManager::CheckSystemGuide;
    battle.CheckGuideCombatComplete = GuideManager::CheckGuideCombatComplete;
    battle.CheckAndDoGuide = [](int id) { return GuideManager::Ins().CheckAndDoGuide(id); };
    battle.CurGuideId = [] { return GuideManager::Ins().CurGuideId; };

    LadderHooks::Ins().DoGuide = [](int id) { GuideManager::Ins().DoGuide(id); };
    LadderHooks::Ins().OnFirstRankUpgrade = [] { GuideManager::Ins().IsRankUpgrade = true; };
    FuncPushHooks::Ins().CheckSimGuide = [] { return GuideManager::Ins().CheckSimGuide(); };
}

}   // namespace game
