#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/task/Task.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardShow.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

struct AutoChessRankCfg;
struct CombatLog;
struct UnpaidChessGame;
namespace battle {
struct Opponent;
struct Reward;
}   // namespace battle

// Grants the rewards of a finished battle. The trophies of the main ladder are not among them: the battle leaves those
// pending, and the trophy animation applies them.
namespace SettlementRules {

// How the last battle of this kind ended, if it was not paid yet. An auto-chess game must have been counted.
std::optional<battle::EBattleState> UnpaidResult(battle::CombatType type);

// The newest ladder battle, which is the one that is being paid. The player's trophies may have changed since, by a
// season's end.
CombatLog LastBattle();

// Grants the rewards of a ladder battle and returns them: the result's reward, a chest after a win or the player's
// first battle, and experience for the season pass.
std::vector<RewardShow> MainSettlement(battle::EBattleState state);

// Adds what is left of today's experience for the season pass, if the pass is open.
void AddArenaSeasonPass(battle::EBattleState state, RewardMap& rewards);

// The places of an auto-chess lobby, by InsID. Players with equal hit points share the better place. One who gives up
// is placed behind all who are still in the game.
engine::OrderedMap<int, int> CalAutoChessRank(const battle::Opponent& player,
                                              const std::vector<battle::Opponent*>& opponents);

struct AutoChessResult {
    const AutoChessRankCfg* Rank = nullptr;   // before this game
    int Place = 0;
    int Score = 0;
    RewardMap Rewards = {};   // before random packs were opened
    std::vector<RewardShow> Paid = {};
};

// What a game that has ended is worth, whatever the player buys and whichever season begins before he is paid. Doubled
// points use up a game of the VIP card.
UnpaidChessGame FinishChessGame(battle::EBattleState state, int place, int64_t checkTime);

// Adds the game that has just ended to those that are unpaid.
void NoteChessGame(battle::EBattleState state);

// Reports the points of a game to the server, and takes over the player's total. Returns false if it fails. The server
// counts reports with the same CheckTime once.
engine::Task<bool> ReportChessGame(UnpaidChessGame game);

// Reports the game until the server has counted it, and only then grants its points and rewards.
engine::Task<AutoChessResult> AutoChessSettlement(UnpaidChessGame game);

// Nothing in the game calls these yet.

// Sorts a battle's drops: first those that aren't items, then the items by their Sort column and id.
void RankRewards(std::vector<battle::Reward>& rewards);

}   // namespace SettlementRules

}   // namespace game
