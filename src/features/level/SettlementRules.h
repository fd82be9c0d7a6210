#pragma once

#include "battle/core/BattleDefine.h"
#include "data/items/RewardShow.h"
#include "engine/core/Task.h"
#include "ui_common/rewards/DropBag.h"

#include <cstdint>
#include <vector>

namespace game {

struct AutoChessRankCfg;
namespace battle {
struct Opponent;
struct Reward;
}   // namespace battle

// Turns a finished battle into rewards. The trophies of the main ladder are not among them: the battle leaves those
// pending, and the trophy animation applies them.
namespace SettlementRules {

// Pays a ladder battle and returns what it paid: the result's reward, a chest after a win or the very first battle, and
// experience for the season pass.
std::vector<RewardShow> MainSettlement(battle::EBattleState state);

// Adds what is left of today's experience for the season pass, if the pass is open.
void AddArenaSeasonPass(battle::EBattleState state, RewardMap& rewards);

// Sorts a battle's drops: everything that is no item first, then items by their Sort column, then by id.
void RankRewards(std::vector<battle::Reward>& rewards);

// The places of an auto-chess lobby, by InsID. Equal hit points share the better place, and a player who has given up
// comes behind everybody who still stands.
engine::OrderedMap<int, int> CalAutoChessRank(const battle::Opponent& player,
                                              const std::vector<battle::Opponent*>& opponents);

struct AutoChessResult {
    const AutoChessRankCfg* Rank = nullptr;   // before this game
    int Place = 0;
    int Score = 0;
    RewardMap Rewards = {};   // before random packs were opened
    std::vector<RewardShow> Paid = {};
};

// Reports the points of a place to the server, as often as it takes, and only then pays them and the rewards. The
// server counts reports with the same `checkTime` once.
engine::Task<AutoChessResult> AutoChessSettlement(battle::EBattleState state, int place, int64_t checkTime);

}   // namespace SettlementRules

}   // namespace game
