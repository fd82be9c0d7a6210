#pragma once

#include "data/record/DataBlock.h"

namespace game {

// Stored for the sake of old saves; nothing reads it.
class VirusHomeData : public DataBlock {
public:
    VirusHomeData();
    Property<int> LevelMax{this, "LevelMax", 1};
    Property<int> CurDayTimes{this, "CurDayTimes"};

    void ResetData() { CurDayTimes = 0; }
};

}   // namespace game
