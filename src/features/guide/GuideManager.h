#pragma once

#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "framework/manager/BaseManager.h"

namespace game {

// Runs the tutorial. Its steps are the rows of GuideConfig.csv, and each names the next one, so they form chains. The
// battle and the city start a chain at its first step; every completed step is recorded in the player's data.
// README.md in this folder lists the chains.
//
// One chain runs at a time: a new one replaces the old one, and a change of scene or the battle's end stops it.
class GuideManager final : public BaseManager<GuideManager> {
public:
    void OnFrame() override;
    void ExitScene(BaseScene*) override;

    static bool CheckSystemGuide();           // whether the tutorial is switched on
    static bool CheckGuideCombatComplete();   // whether the guided first battle is over

    // Starts the chain unless the tutorial is off or the step is recorded. Returns whether it has started.
    bool CheckAndDoGuide(int id);
    // Starts it in any case. An unknown id is ignored.
    void DoGuide(int id);
    // Records and reports the step, once.
    void OnCompleteGuide(int id);
    bool IsRunning() const { return _runningStep != 0; }
    int RunningStep() const { return _runningStep; }   // 0 between chains

    // Opens the search for the first battle for a new player, and returns true. The city isn't opened then.
    bool CheckStartGameCondition();
    // Starts the first of the city's chains that is due. Returns whether there was one.
    bool CheckSimGuide();

    bool IsRankUpgrade = false;   // the player has left the first rank during this run
    int CurGuideId = 0;           // the step that lets touches through to the board, or 0

private:
    bool CheckChest();
    bool CheckRank();
    bool CheckSeasonRank();
    bool CheckLeader();

    engine::Task<> RunChain(int id);
    void Stop();

    engine::Life _chain;
    int _runningStep = 0;
};

}   // namespace game
