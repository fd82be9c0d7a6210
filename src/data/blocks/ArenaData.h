#pragma once

#include "data/record/DataBlock.h"

#include <optional>
#include <string>
#include <vector>

namespace game {

// Stored for the sake of old saves; nothing reads it.
class ArenaData : public DataBlock {
public:
    ArenaData();
    Property<int> SeasonIDForChallengeCount{this, "SeasonIDForChallengeCount", -1};
    Property<std::optional<std::string>> SettledGroup{this, "SettledGroup"};
    Property<int> PrepareAdTimes{this, "PrepareAdTimes"};
    Property<int> ArenaSeasonChallengeCount{this, "ArenaSeasonChallengeCount"};
    Property<std::vector<int>> ArenaSeasonReceiveBoxs{this, "ArenaSeasonReceiveBoxs"};
    Property<int> ArenaDayChallengeCount{this, "ArenaDayChallengeCount"};
    Property<std::optional<std::string>> ArenaDayChallengeDate{this, "ArenaDayChallengeDate"};
    Property<int> SeasonIDForSeasonSettlement{this, "SeasonIDForSeasonSettlement"};

    void SeasonReset() {
        ArenaSeasonChallengeCount = 0;
        ArenaSeasonReceiveBoxs = {};
    }
};

}   // namespace game
