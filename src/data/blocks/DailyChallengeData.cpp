#include "data/blocks/DailyChallengeData.h"

#include "data/record/DBNameConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/table/TableManager.h"
#include "tables/FightDayCfg.h"

namespace game {

namespace {

constexpr int normalDifficulty = 1;

}   // namespace

DailyChallengeData::DailyChallengeData() : DataBlock(DBNameConfig::DailyChallengeDBName) {}

void DailyChallengeData::ResetData() {
    Score = 0;
    MaxLayer = 0;
    ChallengeTimes = GameConfig::DailyChallengeConfig::FreeDailyChallengTimes;
    ChallengeLevel = 0;
    MapLevelID = 0;
    MonsterList = {};
    BuyTimes = 0;
    BossList = {};
    ResetRewardList();
}

void DailyChallengeData::ResetRewardList() {
    size_t boxes = 0;
    for (const FightDayCfg& row : TableManager::Ins().GetTable<FightDayCfg>()) {
        if (row.Difficulty != normalDifficulty) continue;
        boxes = row.RewardWave.size();
        break;
    }
    BoxRewardList = std::vector<int>(boxes);
}

}   // namespace game
