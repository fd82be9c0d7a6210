#pragma once

#include "framework/manager/BaseManager.h"

#include <cstdint>
#include <vector>

namespace game {

struct ArenaSeasonCfg;

// The calendar of the ladder's seasons, and the trophies from which a player takes part. It doesn't join or settle
// seasons yet, so battles and the Battle tab know of none.
class SeasonManager final : public BaseManager<SeasonManager> {
public:
    // The lower bound of the first season rank, or 0 if there is no such rank.
    int CupThreshold();
    bool IsJoinSeason();

    bool IsDuringSeason();   // refreshes the two fields below
    void RefreshSeasonCfg();

    // A season runs strictly between its start and its end. These return null if there is no such season.
    const ArenaSeasonCfg* FindCurrentSeasonCfg();
    const ArenaSeasonCfg* FindPrevCloseSeasonCfg();   // the one that started last

    void EnterScene(BaseScene* scene) override;

    const ArenaSeasonCfg* CurrentSeasonCfg = nullptr;
    int64_t CurrentEndTimestamp = 0;   // keeps its value when no season runs

private:
    struct Season {
        const ArenaSeasonCfg* Row;
        int64_t Start, End;
    };

    const std::vector<Season>& Seasons();   // by their start
    const Season* FindRunning();

    std::vector<Season> _seasons;
    int _cupThreshold = 0;
};

}   // namespace game
