#include "features/level/SettlementRules.h"

#include "battle/core/Combatant.h"
#include "battle/core/Reward.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/blocks/ChessData.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/collection/StableSort.h"
#include "features/ladder/LadderHooks.h"
#include "framework/ZaveDedi.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "framework/window/NetworkPromptWindow.h"
#include "framework/window/WaittingWindow.h"
#include "net/ChessService.h"
#include "net/ServiceManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/ArenaSeasonCfg.h"
#include "tables/AutoChessRankCfg.h"
#include "tables/ItemsCfg.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>
#include <tuple>

namespace game::SettlementRules {

using battle::EBattleState;
using battle::Opponent;
using engine::Task;

namespace {

RewardMap ResultReward(EBattleState state) {
    const std::string_view key = state == EBattleState::Win ? "R7GameWinResultsReward" : "R7GameLoseResultsReward";
    RewardMap rewards;
    for (size_t group = 0;; ++group) {
        const std::vector<int> reward = DataManager::GlobalInts(key, group);
        if (reward.size() < 2) return rewards;
        rewards[reward[0]] += reward[1];
    }
}

// The list is made before anything is granted, because it marks a chest as lost if all slots are full at that time.
std::vector<RewardShow> Pay(const RewardMap& rewards) {
    std::vector<RewardShow> paid = RewardTools::CommonItemDict2RewardShowList(rewards, true);
    RewardTools::ReceiveCommonItemDict(paid, TAEvents::NewResChangeReason::FightEndMain);
    RewardTools::RewardShowSortBySortId(paid);
    return paid;
}

// A place that the row doesn't list gets nothing.
int OfPlace(const CfgArray<int>& byPlace, int place) {
    return place >= 1 && place <= int(byPlace.size()) ? byPlace[size_t(place - 1)] : 0;
}

int64_t ChessSeason() { return LadderHooks::Ins().ChessSeasonStart().value_or(0); }

Task<> ReportUntilCounted(UnpaidChessGame game) {
    bool isCounted = game.Season == 0;
    while (!isCounted) {
        ZaveDedi::UIMgr().ShowWindow<WaittingPresenter>();
        isCounted = co_await ReportChessGame(game);
        ZaveDedi::UIMgr().HideWindow<WaittingPresenter>();
        if (isCounted) break;
        const engine::Completion<> retry = NetworkPromptWinPresenter::Ask();
        co_await retry;
    }
}

}   // namespace

std::optional<EBattleState> UnpaidResult(battle::CombatType type) {
    const auto& games = GetData<ChessData>().UnpaidGames;
    const bool isChess = type == battle::CombatType::AutoChess, isCounted = !games->empty() && games->back().IsCounted;
    const int state = !isChess ? GetData<LevelData>().UnpaidResult.Get() : isCounted ? games->back().State : 0;
    return state == 0 ? std::nullopt : std::optional(EBattleState(state));
}

CombatLog LastBattle() {
    const std::vector<CombatLog>& logs = GetData<LevelData>().CombatLogs;
    return logs.empty() ? CombatLog() : logs.front();
}

std::vector<RewardShow> MainSettlement(EBattleState state) {
    PlayerDB& player = GetData<PlayerDB>();
    GetData<LevelData>().UnpaidResult = 0;
    RewardMap rewards = ResultReward(state);
    if (player.IsFirstCombatComplete == 0) {
        player.IsFirstCombatComplete = 1;
        ++rewards[DataManager::GlobalInt("R7GuideBox")];
    } else if (state == EBattleState::Win) {
        ++rewards[RankTool::GetMainRank(LastBattle().PlayerCup)->RankBox];
    }
    AddArenaSeasonPass(state, rewards);
    return Pay(rewards);
}

void AddArenaSeasonPass(EBattleState state, RewardMap& rewards) {
    if (!LadderHooks::Ins().CheckSeasonOpen()) return;
    ArenaSeasonPassData& pass = GetData<ArenaSeasonPassData>();
    const auto* season = AllRows<ArenaSeasonCfg>().Find(pass.ActiveCenterId);
    if (!season) return;
    const std::string_view key = state == EBattleState::Win ? "R7ArenaSeasonPassWinExp" : "R7ArenaSeasonPassLoseExp";
    const int exp = std::min(DataManager::GlobalInt(key, 1), season->ExpLimit - pass.TodayExpNum);
    if (exp < 1) return;
    rewards.Set(DataManager::GlobalInt(key, 0), exp);
    pass.TodayExpNum = pass.TodayExpNum + exp;
}

engine::OrderedMap<int, int> CalAutoChessRank(const Opponent& player, const std::vector<Opponent*>& opponents) {
    const int standing = int(std::ranges::count_if(opponents, &Opponent::State));
    const bool hasGivenUp = player.State() && standing > 0;
    const auto placeOf = [&](const Opponent& side) {
        if (side.HP <= 0) return side.BattleRank;
        const auto isAhead = [&side](const Opponent* other) { return other->HP > side.HP; };
        return 1 + int(std::ranges::count_if(opponents, isAhead));
    };
    engine::OrderedMap<int, int> places;
    for (const Opponent* opponent : opponents) places.Set(opponent->InsID, placeOf(*opponent));
    places.Set(player.InsID, hasGivenUp ? standing + 1 : placeOf(player));
    return places;
}

UnpaidChessGame FinishChessGame(EBattleState state, int place, int64_t checkTime) {
    PlayerDB& player = GetData<PlayerDB>();
    UnpaidChessGame game{.State = int(state), .Place = place, .CheckTime = checkTime, .Season = ChessSeason()};
    const AutoChessRankCfg* rank = RankTool::GetAutoChessRank(player.AutoChessCupNum);
    if (!rank) return game;
    game.Rank = rank->ID;
    game.Score = OfPlace(rank->WinTrophy, place);
    if (player.ChessVipCount > 0 && game.Score > 0) {
        player.ChessVipCount = player.ChessVipCount - 1;
        game.Score *= 2;
    }
    return game;
}

void NoteChessGame(EBattleState state) {
    battle::BattleContext& lobby = battle::GameManager::Battle()->Context;
    const auto places = CalAutoChessRank(lobby.PlayerData, lobby.Opponents.GetOpponents());
    GetData<ChessData>().UnpaidGames.Edit().push_back(
        FinishChessGame(state, places.Get(lobby.PlayerData.InsID), CommonTools::GetUtcTimeStamp()));
    // At once, since the program may end after the server has counted it. If saving fails, it is reported anyway.
    std::ignore = LocalDataManager::Ins().WriteNow();
}

Task<bool> ReportChessGame(UnpaidChessGame game) {
    ChessData& chess = GetData<ChessData>();
    if (game.Season != 0) {
        try {
            ChessService& service = *ServiceManager::Ins().GetService<ChessService>();
            co_await service.UpdGroup(game.Season, game.Score, game.CheckTime);
        } catch (const std::exception& error) {
            engine::Log(engine::LogLevel::Error, error.what());
            co_return false;
        }
    }
    for (UnpaidChessGame& unpaid : chess.UnpaidGames.Edit())
        if (unpaid.CheckTime == game.CheckTime) unpaid.IsCounted = true;
    co_return true;
}

Task<AutoChessResult> AutoChessSettlement(UnpaidChessGame game) {
    if (!game.IsCounted) co_await ReportUntilCounted(game);

    PlayerDB& player = GetData<PlayerDB>();
    ChessData& chess = GetData<ChessData>();
    AutoChessResult result{.Rank = FindRow<AutoChessRankCfg>(game.Rank), .Place = game.Place, .Score = game.Score};
    std::erase_if(chess.UnpaidGames.Edit(), [&](const auto& unpaid) { return unpaid.CheckTime == game.CheckTime; });
    // The points of a season that was settled meanwhile are gone.
    if (game.Season == 0 || game.Season == ChessSeason()) {
        chess.TotalPoint = chess.TotalPoint + game.Score;
        player.AutoChessCupNum = player.AutoChessCupNum + game.Score;
    }
    const EBattleState state{game.State};
    result.Rewards = ResultReward(state);
    if (const int chest = result.Rank ? OfPlace(result.Rank->RankBox, game.Place) : 0) ++result.Rewards[chest];
    AddArenaSeasonPass(state, result.Rewards);
    result.Paid = Pay(result.Rewards);
    co_return result;
}

void RankRewards(std::vector<battle::Reward>& rewards) {
    engine::StableSortBy(rewards, [](const battle::Reward& reward) {
        const bool isItem = reward.Type == battle::LevelDropType::Items && reward.ItemsCfg;
        return std::pair(isItem ? reward.ItemsCfg->Sort : -1, reward.Id);
    });
}

}   // namespace game::SettlementRules
