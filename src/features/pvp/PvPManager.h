#pragma once

#include "features/ladder/SeasonCalendar.h"
#include "framework/define/SystemDefine.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/rewards/DropBag.h"

#include <optional>
#include <utility>
#include <vector>

namespace game {

struct PvPRankCfg;
struct PvPSeasonCfg;

// The player's card in the arena.
struct PvpOutsidersData {
    int Rank = 0;   // a row of PvPRank, or 0 if the table is empty
    int Icon = 0, Frame = 0;
    std::string Uname;
    int Trophies = 0;
    int Cp = 0;   // combat power
};

// A season of the arena that has just been settled and paid.
struct PvPSeasonResult {
    int SeasonId = 0;
    int Trophies = 0;   // before the reset
    RewardMap Rewards;
};

// The arena: a second ladder with its own trophies, ranks and seasons, daily attempts, and a box for each rank. It has
// no battle, so the city doesn't show its button.
class PvPManager final : public BaseManager<PvPManager> {
public:
    PvpOutsidersData GetOutsidersData() const;
    float GetPlayerCombatPower() const;

    // Settles a season that is over and joins the running one. Returns the result if there was a settlement.
    std::optional<PvPSeasonResult> OnPvPViewOpen();
    bool ShouldSeasonSettlement();
    // These return null if there is no such season.
    const PvPSeasonCfg* FindCurrentPvPSeasonCfg();
    const PvPSeasonCfg* FindCloseAreanaSeasonCfg();   // the running one, or else the next

    // Trophies beyond all bands belong to the last rank. Returns null if the table is empty.
    static const PvPRankCfg* FindRankCfgByTrophies(int stars);
    // The lowest and the highest trophy count of a rank. An open-ended rank ends one below its start.
    static std::pair<int, int> GetRankTrophyScope(int rankLevel);
    static std::string GetPvPRankLevelLanguage(int rankLevel);   // the name in the rank's colour, as mark-up
    static std::string GetPvPRankLevelIcon(int rankLevel);

    // Resets the attempts and purchases if they belong to an earlier day at UTC+8.
    void CheckAndResetChallengeCount();
    int GetRemainTimes() const;
    bool TakeAttempt();   // returns false if none is left
    bool CanBuyTimes() const;
    int GetBuyTimesNeedDiamond() const;
    bool BuyTimes();   // returns false if the player can't pay

    TaskBoxState CheckBoxState(int rankLevel) const;
    // Grants the box of a rank and returns what it held. Returns nothing if it can't be claimed.
    RewardMap ReceiveBox(int rankLevel);
    bool CheckRedDot() const;

    // Nothing in the game calls these yet.
    void OnWaveEnd(bool win);

private:
    JoinedSeason Joined();
    PvPSeasonResult Settle();

    SeasonCalendar<PvPSeasonCfg> _calendar;
};

}   // namespace game
