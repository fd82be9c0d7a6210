#pragma once

#include "features/ladder/SeasonCalendar.h"
#include "framework/manager/BaseManager.h"

#include <cstdint>

namespace game {

struct ArenaSeasonCfg;

// The seasons of the ladder. A player with enough trophies joins the running season. When it is over, the next scene
// entry grants the reward for his highest rank and resets his trophies.
class SeasonManager final : public BaseManager<SeasonManager> {
public:
    // The lower bound of the first season rank, or 0 if there is no such rank.
    int CupThreshold();
    bool IsJoinSeason();

    bool IsDuringSeason() { return FindCurrentSeasonCfg() != nullptr; }

    // Looks up the running season and its end, for windows that show them.
    void RefreshSeasonCfg();
    const ArenaSeasonCfg* CurrentSeasonCfg = nullptr;   // null if none was running
    int64_t CurrentEndTimestamp = 0;                    // stays when a season has ended

    // These return null if there is no such season.
    const ArenaSeasonCfg* FindCurrentSeasonCfg();
    const ArenaSeasonCfg* FindPrevCloseSeasonCfg();   // the one that started last

    // Joins the running season if the player has enough trophies. JoinedSeason tells when he leaves the last one.
    void InitSeasonData();
    bool ShouldSeasonSettlement();
    void CheckAndSettleSeason();

    void EnterScene(BaseScene*) override { CheckAndSettleSeason(); }

    // Nothing in the game calls these yet.
    const ArenaSeasonCfg* FindNextCloseSeasonCfg();   // the running one, or else the next

private:
    JoinedSeason Joined();
    void Settle();
    void LeaveSeason();

    SeasonCalendar<ArenaSeasonCfg> _calendar;
    int _cupThreshold = 0;
};

}   // namespace game
