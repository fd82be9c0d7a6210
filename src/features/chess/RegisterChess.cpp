/*
 * Connects auto-chess to the rest of the game in a single call: its manager, its windows, its tab,
 * the delivery of its cards and a hook for the ladder. What it registers runs later, when a window
 * is shown, the tab is opened, a purchase is delivered or the ladder asks.
 */
#include "features/chess/RegisterChess.h"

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

namespace game {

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

    // The tab doesn't show the window directly but goes through the manager's check.
    MainTabs::Register(EMainBtnTag::Chess,
                       {.System = "AutoChess",
                        .Open = [](engine::Args) { return ChessManager::Ins().CheckAndEnterChess(); },
                        .Windows = {typeid(ChessPresenter)}});
    // Orders of this type go to the static Delivery, which works without the VIP window.
    PayTool::RegisterDelivery(GameConfig::Purchase::Type::ChessCard, ChessVipPresenter::Delivery);
    // Prefers the season the player has joined. If its id has no row, the current season is used,
    // and if there is none either, the answer is nullopt.
    LadderHooks::Ins().ChessSeasonStart = []() -> std::optional<int64_t> {
        const auto* season = FindRow<AutoChessSeasonCfg>(GetData<ChessData>().JoinSeasonID);
        if (!season) season = ChessManager::Ins().FindCurrentSeasonCfg();
        return season ? std::optional(ChessCalendar::StartOf(*season)) : std::nullopt;
    };
}

}   // namespace game
