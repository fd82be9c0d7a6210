#include "features/level/RegisterLevel.h"

#include "battle/core/BattleDefine.h"
#include "battle/core/BattleHooks.h"
#include "features/level/ChapterInterludeWindow.h"
#include "features/level/MainLevelWindow.h"
#include "features/level/MatchWindow.h"
#include "features/level/SettlementRules.h"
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

void RegisterLevel() {
    UIManager::Register<MainLevelPresenter>();
    UIManager::Register<MatchPresenter>();
    UIManager::Register<SettlementPresenter>();
    battle::BattleHooks::Ins().NoteChessGame = SettlementRules::NoteChessGame;
    for (const auto type : {battle::CombatType::Main, battle::CombatType::AutoChess})
        FuncPushManager::Register({.Window = "Settlement",
                                   .PopViewType = EnterGamePopView::BattleResult,
                                   .CheckFunc = [type] { return SettlementRules::UnpaidResult(type).has_value(); },
                                   .GetArgsFunc =
                                       [type] {
                                           return engine::Args{*SettlementRules::UnpaidResult(type), type};
                                       }});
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
