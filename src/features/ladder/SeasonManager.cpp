#include "features/ladder/SeasonManager.h"

#include "battle/flow/BattleRecords.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/SeasonData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/ArenaRankRewardCfg.h"
#include "tables/ArenaSeasonCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <algorithm>

namespace game {

namespace {

constexpr int seasonRankType = 2;

}   // namespace

int SeasonManager::CupThreshold() {
    if (_cupThreshold != 0) return _cupThreshold;
    int lowerBound = 0;
    for (const ArenaRankCfg& rank : AllRows<ArenaRankCfg>()) {
        if (rank.RankType == seasonRankType) return _cupThreshold = lowerBound;
        lowerBound = rank.UpRank;
    }
    return 0;
}

bool SeasonManager::IsJoinSeason() { return GetData<PlayerDB>().CupNum >= CupThreshold(); }

void SeasonManager::RefreshSeasonCfg() {
    CurrentSeasonCfg = FindCurrentSeasonCfg();
    if (CurrentSeasonCfg) CurrentEndTimestamp = _calendar.EndOf(*CurrentSeasonCfg);
}

const ArenaSeasonCfg* SeasonManager::FindCurrentSeasonCfg() { return _calendar.FindRunning(); }
const ArenaSeasonCfg* SeasonManager::FindPrevCloseSeasonCfg() { return _calendar.FindLastStarted(); }

void SeasonManager::InitSeasonData() {
    if (!IsJoinSeason() || !IsDuringSeason()) return;
    PlayerDB& player = GetData<PlayerDB>();
    SeasonData& season = GetData<SeasonData>();
    if (season.SeasonMaxCupNum == 0) season.SeasonMaxCupNum = player.CupNum.Get();
    if (!Joined().Join()) return;
    // The rewards of the season ranks can be claimed again in every season.
    const int firstSeasonRank = RankTool::GetMainRank(CupThreshold())->ID;
    std::erase_if(player.CupReceiveRankLevels.Edit(), [firstSeasonRank](int rank) { return rank >= firstSeasonRank; });
}

bool SeasonManager::ShouldSeasonSettlement() { return Joined().Standing() == SeasonStanding::Over; }

void SeasonManager::CheckAndSettleSeason() {
    if (ShouldSeasonSettlement()) Settle();
    if (Joined().Standing() == SeasonStanding::Settled) LeaveSeason();
    InitSeasonData();
}

const ArenaSeasonCfg* SeasonManager::FindNextCloseSeasonCfg() { return _calendar.FindRunningOrNext(); }

JoinedSeason SeasonManager::Joined() { return _calendar.JoinedBy(GetData<SeasonData>()); }

// The reward depends on the season's highest rank, the reset on the rank at its end.
void SeasonManager::Settle() {
    PlayerDB& player = GetData<PlayerDB>();
    SeasonData& season = GetData<SeasonData>();
    battle::ApplyPendingCups();   // they were won in this season
    season.SeasonMaxCupNum = std::max<int>(season.SeasonMaxCupNum, player.CupNum);
    const auto rowOf = [&season](int cups) {
        return RankTool::GetRankRewardCfg(season.JoinSeasonID, RankTool::GetMainRank(cups)->ID);
    };
    SeasonResult result{season.SeasonMaxCupNum, player.CupNum, player.CupNum, {}};
    if (const ArenaRankRewardCfg* best = rowOf(result.MaxCups))
        for (const CfgArray<int>& reward : best->SeasonReward) AddIntDic(result.Rewards, reward[0], reward[1]);
    if (const ArenaRankRewardCfg* last = rowOf(result.LastCups); last && last->SeasonRank != 0)
        result.ResetCups = last->SeasonRank;

    RewardTools::ReceiveCommonItemDict(result.Rewards, TAEvents::NewResChangeReason::SeasonSettlement);
    player.CupNum = result.ResetCups;
    LeaveSeason();
    season.UnseenResult = std::optional(std::move(result));
    player.SaveNow();
}

void SeasonManager::LeaveSeason() {
    Joined().Leave();
    GetData<SeasonData>().SeasonMaxCupNum = 0;
}

}   // namespace game
