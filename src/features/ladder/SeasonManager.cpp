#include "features/ladder/SeasonManager.h"

#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/StableSort.h"
#include "framework/table/Rows.h"
#include "tables/ArenaRankCfg.h"
#include "tables/ArenaSeasonCfg.h"
#include "ui_common/tools/CommonTools.h"

namespace game {

namespace {

constexpr int seasonRankType = 2;
constexpr int64_t secondsPerDay = 86'400;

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
    const Season* running = FindRunning();
    CurrentSeasonCfg = running ? running->Row : nullptr;
    if (running) CurrentEndTimestamp = running->End;
}

const ArenaSeasonCfg* SeasonManager::FindCurrentSeasonCfg() {
    const Season* running = FindRunning();
    return running ? running->Row : nullptr;
}

const ArenaSeasonCfg* SeasonManager::FindPrevCloseSeasonCfg() {
    const int64_t now = CommonTools::GetUtcTimeStamp();
    const ArenaSeasonCfg* last = nullptr;
    for (const Season& season : Seasons())
        if (season.Start <= now) last = season.Row;
    return last;
}

void SeasonManager::EnterScene(BaseScene*) { RefreshSeasonCfg(); }

const std::vector<SeasonManager::Season>& SeasonManager::Seasons() {
    if (!_seasons.empty()) return _seasons;
    for (const ArenaSeasonCfg& row : AllRows<ArenaSeasonCfg>()) {
        const int64_t start = CommonTools::FormatUtc8Time(row.StartTime);
        _seasons.push_back({&row, start, start + row.EndTime * secondsPerDay});
    }
    engine::StableSortBy(_seasons, [](const Season& season) { return season.Start; });
    return _seasons;
}

const SeasonManager::Season* SeasonManager::FindRunning() {
    const int64_t now = CommonTools::GetUtcTimeStamp();
    for (const Season& season : Seasons())
        if (season.Start < now && now < season.End) return &season;
    return nullptr;
}

}   // namespace game
