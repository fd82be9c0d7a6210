/*
 * Looks up rows of the rank and reward tables by walking them from the start, so the rank tables
 * must be in ascending order of their bounds. The results point to the tables' own rows.
 */
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"

#include "data/player/PlayerDB.h"
#include "framework/table/TableManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/ArenaRankRewardCfg.h"
#include "tables/AutoChessRankCfg.h"

namespace game::RankTool {

namespace {

// Ranks are sorted by their bounds.
template <class Row>
const Row* FindRank(int cupNum, int Row::*bound) {
    const Row* last = nullptr;
    for (const Row& rank : TableManager::Ins().GetTable<Row>()) {
        // Noted before the test, so the matching row itself is returned, and a number past every
        // bound gets the last row. With bounds 100 and 200, 99 finds the first row, 100 and 500
        // the second.
        last = &rank;
        if (cupNum < rank.*bound) break;
    }
    return last;
}

}   // namespace

const ArenaRankCfg* GetMainRank(int cupNum) { return FindRank(cupNum, &ArenaRankCfg::UpRank); }

const ArenaRankCfg* CalLastRankLevel(int cupNum) {
    const ArenaRankCfg* below = nullptr;
    for (const ArenaRankCfg& rank : TableManager::Ins().GetTable<ArenaRankCfg>()) {
        // Tested first, so only a rank already passed is kept: with bounds 100 and 200, 150 gives
        // the first row.
        if (cupNum < rank.UpRank) break;
        below = &rank;
    }
    return below;
}

const AutoChessRankCfg* GetAutoChessRank(int cupNum) { return FindRank(cupNum, &AutoChessRankCfg::Rank); }

const ArenaRankRewardCfg* GetRankRewardCfg(int seasonId, int rank) {
    for (const ArenaRankRewardCfg& reward : TableManager::Ins().GetTable<ArenaRankRewardCfg>())
        if (reward.ArenaSeasonID == seasonId && reward.ArenaRankID == rank) return &reward;
    return nullptr;
}

int GetRankPre() {
    const ArenaRankCfg* rank = GetMainRank(GetData<PlayerDB>().CupNum);
    // An empty table gives 0 too, the same as the first big rank.
    return rank ? rank->Rank[0] : 0;
}

}   // namespace game::RankTool
