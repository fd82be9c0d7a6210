#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

// How a main battle ended.
struct CombatLog {
    int PlayerHP = 0;
    int OpponentHP = 0;
    int Win = 0;   // 1: won
    int PlayerCup = 0;
    int DifCup = 0;   // trophies won or lost
    int OpponentCup = 0;
    std::vector<int> Time = {};          // date list, see DateList.h
    std::vector<int> PlayerHeros = {};   // HeroCfg row and level of each hero on the board, in turn
    std::vector<int> OpponentHeros = {};
    std::string OpponentName = {};
    std::vector<std::string> OpponentIcons = {};   // avatar and frame
};
RECORD(CombatLog, PlayerHP, OpponentHP, Win, PlayerCup, DifCup, OpponentCup, Time, PlayerHeros, OpponentHeros,
       OpponentName, OpponentIcons)

// How far the player got in the main levels, and what idle rewards wait there. Times are seconds since 1970.
class LevelData : public DataBlock {
public:
    LevelData();

    Property<int> CreatSupplyNum{this, "CreatSupplyNum"};   // of old saves
    Property<int> CurrentLevel{this, "CurrentLevel", 1};    // the next main level to pass
    Property<int> MaxLayer{this, "MaxLayer"};
    Property<int> Timing{this, "Timing"};             // of the last challenge or spent ticket
    Property<int> PatrolTimes{this, "PatrolTimes"};   // today
    Property<int> CurrentChapterLevel{this, "CurrentChapterLevel", 1};
    Property<int> ChapterPassLevel{this, "ChapterPassLevel", 1};   // of old saves
    Property<engine::OrderedMap<std::string, bool>> PotatoStoryData{
        this, "PotatoStoryData"};                                   // stories that were shown, by feature
    Property<engine::OrderedSet<int>> LevelBox{this, "LevelBox"};   // opened boxes

    // The period since the player last took the idle rewards.
    Property<int> AFKTimeStamp{this, "AFKTimeStamp"};                        // its start
    Property<engine::OrderedMap<int, int>> AFKRewards{this, "AFKRewards"};   // item to count
    Property<int> AFKRewardTimes{this, "AFKRewardTimes"};                    // units that were counted already
    Property<int> AFKAdTimes{this, "AFKAdTimes"};                            // taken for a rewarded video today

    Property<int> MainFailTimes{this, "MainFailTimes"};                // main levels lost in a row
    Property<std::vector<CombatLog>> CombatLogs{this, "CombatLogs"};   // newest first
    // How the last main battle ended (an EBattleState), until its settlement has paid it. 0: it has.
    Property<int> UnpaidResult{this, "UnpaidResult"};

    void ResetPatrolTimes();   // on each new day
    void UpdateTiming(int timing) { Timing = timing; }
    void UpdateAFKTiming(int timing) { AFKTimeStamp = timing; }
    // Only the newest 20 are kept.
    void UpdateCombatRecords(CombatLog combatReports);

    bool OnCompatible(const engine::Json& stored, int oldVer) override;

    // Nothing in the game calls these yet.
    void UpdateLevelBox(int id);
    void RefreshMaxLayer(int layer) { MaxLayer = layer; }
    bool CheckPotatoState(std::string_view func) const { return PotatoStoryData->Get(func); }
    void SetPotatoState(std::string_view func) { PotatoStoryData.Edit().Add(func, true); }
};

}   // namespace game
