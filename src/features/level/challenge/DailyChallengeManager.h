#pragma once

#include "framework/define/SystemDefine.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/rewards/DropBag.h"

namespace game {

struct FightDayCfg;

enum class DailyChallengeState { Challengeable = 1, Purchasable, UnChallengeable };

// The rules of the daily challenge: the day's buffs and monsters, its attempts and its score boxes. The state is in
// DailyChallengeData. The mode is dormant: a run takes its price, but no battle follows and nothing raises the score.
class DailyChallengeManager final : public BaseManager<DailyChallengeManager> {
public:
    enum class Difficulty { Default, Normal, Hard, Nightmare };   // only Normal is played

    void Init() override;
    static void ResetData();   // on each new day

    // One good buff, then a bad one from each row of FightDay. The very first list is fixed.
    static void RandomBuff();
    // Draws today's monsters, bosses and map.
    static void SetDifficulty(Difficulty difficulty);

    static const FightDayCfg* GetCfgByDifficulty(Difficulty difficulty);   // null if there is no such row
    static const FightDayCfg& GetCurDifficultyCfg();

    static DailyChallengeState GetChallengeState();
    // Takes an attempt and the tickets, and counts the run. Returns false, and takes nothing, if either is lacking.
    static bool Challenge();
    static void AddAttempt();   // one that was bought

    static TaskBoxState GetBoxState(size_t index);
    static RewardMap GetBoxReward(size_t index);   // a new roll each time; grants nothing
    static void MarkBoxTaken(size_t index);

    static BtnState CheckDailyChallengeState();

    // Nothing in the game calls these yet.
    static BtnState CheckChallengBtnState();   // for an entry that also leads to past wars
};

}   // namespace game
