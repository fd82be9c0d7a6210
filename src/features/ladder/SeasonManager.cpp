#include "features/ladder/SeasonManager.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/SeasonData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/ArenaRankRewardCfg.h"
#include "tables/ArenaSeasonCfg.h"
#include "ui_common/rewards/RewardTools.h"

namespace game {

namespace {

constexpr int seasonRankType = 2;

// The reward depends on the season's highest rank, the reset on the rank at its end.
SeasonResult Settle() {
    PlayerDB& player = GetData<PlayerDB>();
    SeasonData& season = GetData<SeasonData>();
    const auto rowOf = [&season](int cups) {
        return RankTool::GetRankRewardCfg(season.JoinSeasonID, RankTool::GetMainRank(cups)->ID);
    };
    SeasonResult result{season.SeasonMaxCupNum, player.CupNum, player.CupNum, {}};
    if (const ArenaRankRewardCfg* best = rowOf(result.MaxCups))
        for (const CfgArray<int>& reward : best->SeasonReward)
            result.Rewards.push_back(RewardTools::GetRewardShowById(reward[0], reward[1]));
    if (const ArenaRankRewardCfg* last = rowOf(result.LastCups); last && last->SeasonRank != 0)
        result.ResetCups = last->SeasonRank;

    RewardTools::ReceiveCommonItemDict(result.Rewards, TAEvents::NewResChangeReason::SeasonSettlement);
    season.JoinSeasonID = 0;
    season.SeasonMaxCupNum = 0;
    player.CupNum = result.ResetCups;
    player.SaveNow();
    return result;
}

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

bool SeasonManager::IsDuringSeason() {
    RefreshSeasonCfg();
    return CurrentSeasonCfg != nullptr;
}

void SeasonManager::RefreshSeasonCfg() {
    const ArenaSeasonCfg* running = FindCurrentSeasonCfg();
    if (running && running != CurrentSeasonCfg) CurrentEndTimestamp = _calendar.EndOf(*running);
    CurrentSeasonCfg = running;
}

const ArenaSeasonCfg* SeasonManager::FindCurrentSeasonCfg() { return _calendar.FindRunning(); }
const ArenaSeasonCfg* SeasonManager::FindPrevCloseSeasonCfg() { return _calendar.FindLastStarted(); }
const ArenaSeasonCfg* SeasonManager::FindNextCloseSeasonCfg() { return _calendar.FindRunningOrNext(); }

void SeasonManager::InitSeasonData() {
    if (!IsJoinSeason() || !IsDuringSeason()) return;
    PlayerDB& player = GetData<PlayerDB>();
    SeasonData& season = GetData<SeasonData>();
    if (season.SeasonMaxCupNum == 0) season.SeasonMaxCupNum = player.CupNum.Get();
    if (season.JoinSeasonID != 0) return;
    season.JoinSeasonID = CurrentSeasonCfg->ID;
    // The rewards of the season ranks can be claimed again in every season.
    const int firstSeasonRank = RankTool::GetMainRank(CupThreshold())->ID;
    std::erase_if(player.CupReceiveRankLevels.Edit(), [firstSeasonRank](int rank) { return rank >= firstSeasonRank; });
}

bool SeasonManager::ShouldSeasonSettlement() {
    const int joined = GetData<SeasonData>().JoinSeasonID;
    return joined != 0 && (!IsDuringSeason() || CurrentSeasonCfg->ID != joined);
}

void SeasonManager::CheckAndSettleSeason() {
    RefreshSeasonCfg();
    if (ShouldSeasonSettlement()) UnseenResult = Settle();
    InitSeasonData();
}

}   // namespace game
