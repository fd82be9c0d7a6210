#include "features/chess/RegisterChess.h"

#include "battle/core/BattleDefine.h"
#include "data/blocks/ChessData.h"
#include "data/save/LocalDataManager.h"
#include "features/chess/ChessManager.h"
#include "features/chess/ChessMatchWindows.h"
#include "features/chess/ChessRankWindows.h"
#include "features/chess/ChessVipWindow.h"
#include "features/chess/ChessWindow.h"
#include "features/chess/SelectAreaWindow.h"
#include "features/ladder/LadderHooks.h"
#include "framework/define/GameConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/popups/FuncPushManager.h"

namespace game {
namespace {

bool HasCountedGame() {
    const auto& unpaid = GetData<ChessData>().UnpaidGames;
    return !unpaid->empty() && unpaid->back().IsCounted;
}

engine::Args ResultOfLastGame() {
    const battle::EBattleState state{GetData<ChessData>().UnpaidGames->back().State};
    return {state, battle::CombatType::AutoChess};
}

}   // namespace

void RegisterChess() {
    GameModuleManager::Register<ChessManager>();
    UIManager::Register<ChessPresenter>();
    UIManager::Register<SelectAreaPresenter>();
    UIManager::Register<ChessMatchPresenter>();
    UIManager::Register<ChessLoadingPresenter>();
    UIManager::Register<ChessRankTagPresenter>();
    UIManager::Register<ChessRankAreaPresenter>();
    UIManager::Register<ChessRankGlobalPresenter>();
    UIManager::Register<ChessRankRewardPresenter>();
    UIManager::Register<ChessVipPresenter>();
    FuncPushManager::Register({.Window = "Settlement",
                               .PopViewType = EnterGamePopView::BattleResult,
                               .CheckFunc = HasCountedGame,
                               .GetArgsFunc = ResultOfLastGame});

    MainTabs::Register(EMainBtnTag::Chess,
                       {.System = "AutoChess",
                        .Open = [](engine::Args) { return ChessManager::Ins().CheckAndEnterChess(); },
                        .Windows = {typeid(ChessPresenter)}});
    PayTool::RegisterDelivery(GameConfig::Purchase::Type::ChessCard, ChessVipPresenter::Delivery);
    LadderHooks::Ins().ChessSeasonStart = []() -> std::optional<int64_t> {
        ChessManager& chess = ChessManager::Ins();
        if (!chess.IsDuringSeason()) return std::nullopt;
        return ChessCalendar::StartOf(*chess.CurrentSeasonCfg);
    };
}

}   // namespace game
