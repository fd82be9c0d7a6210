#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"
#include "framework/define/GameConfig.h"

#include <string>
#include <vector>

namespace game {

// The daily challenge, as chance has set it up for today. DailyChallengeManager owns the rules.
class DailyChallengeData : public DataBlock {
public:
    DailyChallengeData() : DataBlock(DBNameConfig::DailyChallengeDBName) {}
    Property<int> Score{this, "Score"};
    Property<int> IsChallenged{this, "IsChallenged"};   // 0: the first buffs, which are fixed, are still to come
    Property<int> MaxLayer{this, "MaxLayer"};
    Property<int> ChallengeTimes{this, "ChallengeTimes", GameConfig::DailyChallengeConfig::FreeDailyChallengTimes};
    Property<int> BuyTimes{this, "BuyTimes"};   // attempts that were added today
    Property<int> ChallengeLevel{this, "ChallengeLevel"};
    Property<int> MapLevelID{this, "MapLevelID", 1};
    Property<std::vector<int>> BoxRewardList{this, "BoxRewardList"};   // 1: the box was taken
    Property<std::vector<int>> BuffList{this, "BuffList"};
    Property<std::vector<int>> MonsterList{this, "MonsterList"};
    Property<std::vector<int>> BossList{this, "BossList"};

    void ResetData();         // on each new day; buffs are rolled by the manager
    void ResetRewardList();   // all boxes of the normal difficulty are closed
};

// Battles of past wars: chapters with stages.
class PastWarsData : public DataBlock {
public:
    PastWarsData() : DataBlock(DBNameConfig::PastWarsDBName) {}
    Property<std::vector<std::string>> ReceivedList{this, "ReceivedList"};   // taken rewards, as "chapter-stage"
    Property<engine::OrderedMap<int, int>> WarsData{this, "WarsData"};       // passed stages by chapter

    void PassWar(int id) { ++WarsData.Edit()[id]; }
    int GetWarIndex(int id) const { return WarsData->Get(id); }
    void ReceiveReward(int id, int index);
    bool CheckRewardReveice(int id, int index) const;
};

// Stored for the sake of old saves; nothing reads it.
class TrialTowerData : public DataBlock {
public:
    TrialTowerData() : DataBlock(DBNameConfig::TrialTowerDBName) {}
    Property<int> SweepAdTimes{this, "SweepAdTimes", 1};
    Property<int> SweepTimes{this, "SweepTimes"};
    Property<int> IsConfirmSkill{this, "IsConfirmSkill"};
    Property<int> FailedTimes{this, "FailedTimes"};
    Property<int> SkillRandomTimes{this, "SkillRandomTimes"};
    Property<int> MaxLayer{this, "MaxLayer"};
    Property<int> CurScore{this, "CurScore"};
    Property<int> CurboxLv{this, "CurboxLv", 1};
    Property<std::vector<int>> Skills{this, "Skills"};
    Property<int> RepetLayerTimesToday{this, "RepetLayerTimesToday"};
    Property<int> InitLayerToday{this, "InitLayerToday"};
    Property<int> ExtraTimes{this, "ExtraTimes"};

    void ResetData();
};

// Stored for the sake of old saves; nothing reads it.
class BattleRecord : public DataBlock {
public:
    BattleRecord() : DataBlock(DBNameConfig::BattleRecordDNname) {}
    Property<int> BattleType{this, "BattleType"};
    Property<int> CurrentWaveIndex{this, "CurrentWaveIndex"};
    Property<int> BattleState{this, "BattleState"};
};

}   // namespace game
