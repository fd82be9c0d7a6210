/*
 * Holds a set of stored values, each a property bound to this block under a key spelled like the
 * member. ResetData returns only some of them to their start.
 */
#pragma once

#include "data/record/DataBlock.h"

#include <vector>

namespace game {

// Stored for the sake of old saves; nothing reads it.
class TrialTowerData : public DataBlock {
public:
    TrialTowerData();
    // Starts at 1, which is also what ResetData restores.
    Property<int> SweepAdTimes{this, "SweepAdTimes", 1};
    Property<int> SweepTimes{this, "SweepTimes"};
    Property<int> IsConfirmSkill{this, "IsConfirmSkill"};
    Property<int> FailedTimes{this, "FailedTimes"};
    Property<int> SkillRandomTimes{this, "SkillRandomTimes"};
    // ResetData leaves this one, CurScore and CurboxLv as they are.
    Property<int> MaxLayer{this, "MaxLayer"};
    Property<int> CurScore{this, "CurScore"};
    Property<int> CurboxLv{this, "CurboxLv", 1};
    Property<std::vector<int>> Skills{this, "Skills"};
    Property<int> RepetLayerTimesToday{this, "RepetLayerTimesToday"};
    Property<int> InitLayerToday{this, "InitLayerToday"};
    Property<int> ExtraTimes{this, "ExtraTimes"};

    void ResetData();
};

}   // namespace game
