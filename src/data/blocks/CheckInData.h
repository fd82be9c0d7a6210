#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <optional>
#include <vector>

namespace game {

struct CheckInComplexCfg;
struct CheckInDayCfg;

// The player's progress in one type of check-in. A loop is a sequence of rewards, one for each day.
struct CheckInGroupInfo {
    std::vector<int> dates;   // day numbers of the check-ins of this loop
    int curLoop = 0;          // loops before this one
    int loopCount = 0;        // how often a new one has begun
};
RECORD(CheckInGroupInfo, dates, curLoop, loopCount)

// Rewards for coming back each day. Days begin at midnight UTC. Each can be claimed once, in any order, since the clock
// may have been ahead.
class CheckInData : public DataBlock {
public:
    CheckInData();
    Property<engine::OrderedMap<int, CheckInGroupInfo>> CheckInDict{this, "CheckInDict"};   // by type

    bool CanCheckIn(int type) const;
    // Returns today's index in the loop, or -1 if there is no check-in today. The first index is 0 where missed days
    // are lost, and 1 otherwise. The caller grants the reward.
    int CheckIn(int type);
    // Begins the next loop when this one is over. Returns nullopt for an unknown type.
    std::optional<CheckInGroupInfo> GetCheckIn(int type);

    static const CheckInComplexCfg* GetCheckGroupConfigByType(int type);
    // In a calendar a missed day is lost. Otherwise the player goes on with the next day whenever he returns.
    static bool IsCalendar(const CheckInComplexCfg& config);
    static int GetLastRewardLoop(int gid);   // 0: the group has no rewards
    // The rewards of a loop; after the last one they come again.
    static std::vector<const CheckInDayCfg*> GetRewardConfigList(int gid, int loop);
    static const CheckInDayCfg* GetRewardConfigByDay(int gid, int loop, int dayTime);

    // Nothing in the game calls these yet.
    bool HasRefreshTime(int type) const;

private:
    void ResetCheckIn(int type);
};

}   // namespace game
