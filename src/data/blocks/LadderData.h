#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game {

// The main trophy ladder.
class SeasonData : public DataBlock {
public:
    SeasonData() : DataBlock(DBNameConfig::SeasonDBName) {}
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> SeasonMaxCupNum{this, "SeasonMaxCupNum"};
};

class ChessData : public DataBlock {
public:
    ChessData() : DataBlock(DBNameConfig::ChessDBName) {}
    Property<int> JoinSeasonID{this, "JoinSeasonID"};   // 0: none
    Property<int> CurArenaId{this, "CurArenaId"};       // the area that the player chose
    Property<int64_t> TotalPoint{this, "TotalPoint"};   // of the joined season
};

class PvPData : public DataBlock {
public:
    PvPData() : DataBlock(DBNameConfig::PvPSystemDBName) {}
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

// Stored for the sake of old saves; nothing reads it.
class ArenaData : public DataBlock {
public:
    ArenaData() : DataBlock(DBNameConfig::ArenaSystemDBName) {}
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
