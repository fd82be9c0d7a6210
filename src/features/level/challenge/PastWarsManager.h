#pragma once

#include "framework/define/SystemDefine.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/rewards/DropBag.h"

#include <vector>

namespace game {

struct FightPastChallengeCfg;

enum class PastWarDefine { Received, Cur, Lock, UnReceive };   // of a stage; UnReceive: passed, with its reward waiting

// The rules of past wars: chapters of stages that are passed in order. Each gives its reward once. The progress is in
// PastWarsData. The mode is dormant: a stage can be selected, but no battle follows. Stages are counted from 0.
class PastWarsManager final : public BaseManager<PastWarsManager> {
public:
    static bool IsOpen(const FightPastChallengeCfg& chapter);
    static std::vector<const FightPastChallengeCfg*> OpenChapters();

    static PastWarDefine GetStageState(int chapterId, int stage);
    static bool HasStage(const FightPastChallengeCfg& chapter, PastWarDefine state);
    static int CountPassedStages();   // in all open chapters
    static BtnState CheckCurState();

    // Grants the reward of a passed stage and returns it. Returns nothing if it isn't due.
    static RewardMap ReceiveReward(int chapterId, int stage);

    void StartCombat(int chapterId, int stage);   // selects the stage

    // The selected stage, for its battle.
    int CurId = 0, CurIndex = 0;
    int BossId = 0;
    std::vector<int> MonsterIds;

    // Nothing in the game calls these yet.
    void PassCombat() const;   // one more stage of the selected chapter is passed
};

}   // namespace game
