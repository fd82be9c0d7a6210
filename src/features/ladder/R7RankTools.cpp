/*
 * Works out the rank road from the player's trophies, the list of claimed ranks and the reward
 * rows of one season. StateOf and RewardsOf answer for a single rank, and CanClaim joins them.
 * GetRankCabGetReward and Claim both rely on CanClaim, so the hint and the claim follow the same
 * rule. Nothing is cached: each call reads the tables and the save again, so a claim shows at the
 * next call.
 */
#include "features/ladder/R7RankTools.h"

#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "features/ladder/SeasonManager.h"
#include "framework/define/PathDF.h"
#include "framework/table/Rows.h"
#include "tables/ArenaRankCfg.h"
#include "tables/ArenaRankRewardCfg.h"
#include "tables/ArenaSeasonCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <algorithm>

namespace game::R7RankTools {

namespace {

// The label of a rank in the window has two reward cells, item1 and item2.
constexpr size_t rewardSlots = 2;

// Null both when there is no such season and when the season has no row for the rank. RewardsOf
// turns either into an empty map.
const ArenaRankRewardCfg* FindRewardRow(int rankId) {
    const ArenaSeasonCfg* season = SeasonManager::Ins().FindPrevCloseSeasonCfg();
    return season ? RankTool::GetRankRewardCfg(season->ID, rankId) : nullptr;
}

RewardMap ToRewards(CfgArray<CfgArray<int>> pairs, size_t most) {
    RewardMap rewards;
    for (size_t i = 0; i < std::min(pairs.size(), most); ++i) AddIntDic(rewards, pairs[i][0], pairs[i][1]);
    return rewards;
}

RewardMap RewardsOf(int rankId) {
    const ArenaRankRewardCfg* row = FindRewardRow(rankId);
    return row ? ToRewards(row->RankReward, rewardSlots) : RewardMap();
}

RankItemState StateOf(int rankId) {
    const PlayerDB& player = GetData<PlayerDB>();
    // Compares IDs, so they must grow with the trophies: with main rank 5, rank 6 is locked. The
    // lock is tested before the claim, so a claimed rank shows as locked again once the player has
    // dropped below it.
    if (rankId > RankTool::GetMainRank(player.CupNum)->ID) return RankItemState::Lock;
    const bool isClaimed = std::ranges::count(player.CupReceiveRankLevels.Get(), rankId) > 0;
    return isClaimed ? RankItemState::Received : RankItemState::Normal;
}

bool CanClaim(int rankId) { return StateOf(rankId) == RankItemState::Normal && !RewardsOf(rankId).empty(); }

}   // namespace

std::vector<RankItem> GetRankItems() {
    std::vector<RankItem> items;
    int lowerBound = 0;
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) {
        items.push_back({&rank, StateOf(rank.ID), lowerBound, RewardsOf(rank.ID)});
        // A rank begins where the one before it ends. With UpRank 100 and then 250, the second
        // rank gets PreCup 100. This needs the rows in ascending order.
        lowerBound = rank.UpRank;
    }
    return items;
}

std::vector<PreviewInfo> GetSeasonPreview() {
    std::vector<PreviewInfo> infos;
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) {
        // Rank holds the big rank and the step within it. {3, 1} passes as the first step of 3,
        // {3, 2} is skipped, and so is a row without such a pair.
        if (rank.Rank.size() != 2 || rank.Rank[1] > 1) continue;
        const ArenaRankRewardCfg* row = FindRewardRow(rank.ID);
        if (row && !row->SeasonReward.empty())
            infos.push_back({&rank, ToRewards(row->SeasonReward, row->SeasonReward.size())});
    }
    return infos;
}

bool GetRankCabGetReward() {
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>())
        if (CanClaim(rank.ID)) return true;
    return false;
}

// Random packs must be rolled only once, so that the player sees what he got.
RewardMap Claim(int rankId) {
    if (!CanClaim(rankId)) return {};
    // From here on StateOf gives Received, so a second call for this rank returns nothing.
    GetData<PlayerDB>().CupReceiveRankLevels.Edit().push_back(rankId);
    RewardMap rewards = RewardsOf(rankId);
    RewardTools::CalRandomItems(rewards);
    RewardTools::ReceiveCommonItemDict(rewards, TAEvents::NewResChangeReason::R7RankReceive);
    GetData<PlayerDB>().SaveNow();
    return rewards;
}

std::string RankPicture(std::string_view prefix, const ArenaRankCfg& rank) {
    // Big rank 0 is raised to 1, so both use the pictures that end in 1.
    return PathDF::Common + prefix + std::to_string(std::max(rank.Rank[0], 1));
}

}   // namespace game::R7RankTools
