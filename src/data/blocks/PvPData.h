#pragma once

#include "data/record/DataBlock.h"

#include <optional>
#include <string>
#include <vector>

namespace game {

class PvPData : public DataBlock {
public:
    PvPData();
    Property<std::vector<int>> SeasonReceiveBoxs{this, "SeasonReceiveBoxs"};   // claimed rank boxes
    Property<int> PvPDayChallengeCount{this, "PvPDayChallengeCount"};
    Property<int> PvPDayDiamondBuyCount{this, "PvPDayDiamondBuyCount"};
    // The day of the two counters, yyyy-MM-dd at UTC+8.
    Property<std::optional<std::string>> PvPDayChallengeDate{this, "PvPDayChallengeDate"};
    Property<int> TrophyNum{this, "TrophyNum"};
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> InitalTrophy{this, "InitalTrophy"};   // when the current challenge was entered

    void DailyReset() {
        PvPDayChallengeCount = 0;
        PvPDayDiamondBuyCount = 0;
    }
    void ReceiveBoxReset() { SeasonReceiveBoxs = {}; }
};

}   // namespace game
