#pragma once

namespace game {

struct ArenaRankCfg;
struct ArenaRankRewardCfg;
struct AutoChessRankCfg;

// Finds the rank for a number of trophies. A rank goes up to, but doesn't include, its UpRank; the last one has no end.
// These return null only if a table is empty.
namespace RankTool {

const ArenaRankCfg* GetMainRank(int cupNum);
inline const ArenaRankCfg* GetCurOpponentRank(int cupNum) { return GetMainRank(cupNum); }
const ArenaRankCfg* CalLastRankLevel(int cupNum);   // the rank below; null for the first rank
const AutoChessRankCfg* GetAutoChessRank(int cupNum);

// Returns null for a rank without reward in that season.
const ArenaRankRewardCfg* GetRankRewardCfg(int seasonId, int rank);

int GetRankPre();   // the player's big rank, from 0

}   // namespace RankTool

}   // namespace game
