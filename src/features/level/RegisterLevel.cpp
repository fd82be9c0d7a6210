#include "features/level/RegisterLevel.h"

#include "battle/core/BattleDefine.h"
#include "data/blocks/LevelData.h"
#include "data/save/LocalDataManager.h"
#include "features/level/ChapterInterludeWindow.h"
#include "features/level/MainLevelWindow.h"
#include "features/level/MatchWindow.h"
#include "features/level/SettlementWindow.h"
#include "features/level/XWaveSettlementWindow.h"
#include "features/level/challenge/ChallengeTagWindow.h"
#include "features/level/idle/AFKTool.h"
#include "features/level/idle/AFKWindow.h"
#include "features/level/idle/MainLevelPatrolWindow.h"
#include "features/level/idle/MainLevelRewardWindow.h"
#include "framework/ui/UIManager.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/popups/FuncPushManager.h"

namespace game {
namespace {

engine::Args UnpaidResult() {
    return {battle::EBattleState(GetData<LevelData>().UnpaidResult.Get()), battle::CombatType::Main};
}

}   // namespace

void RegisterLevel() {
    UIManager::Register<MainLevelPresenter>();
    UIManager::Register<MatchPresenter>();
    UIManager::Register<SettlementPresenter>();
    FuncPushManager::Register({.Window = "Settlement",
                               .PopViewType = EnterGamePopView::BattleResult,
                               .CheckFunc = [] { return GetData<LevelData>().UnpaidResult != 0; },
                               .GetArgsFunc = UnpaidResult});
    MainTabs::AddWindow<MainLevelPresenter>(EMainBtnTag::Combat);
    MainLevelView::OfferToGuide();

    UIManager::Register<ChapterInterludePresenter>();
    UIManager::Register<XWaveSettlementPresenter>();
    RegisterChallenges();

    UIManager::Register<AFKPresenter>();
    UIManager::Register<MainLevelPatrolPresenter>();
    UIManager::Register<MainLevelRewardPresenter>();
    CityEntries::Register({.Id = "AFK",
                           .List = ECityListType::Right,
                           .Open = [](engine::Args) { ShowWindow<AFKPresenter>(); },
                           .HasRedDot = AFKTool::AFKReddot});
}

}   // namespace game
