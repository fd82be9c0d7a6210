#include "data/blocks/ChallengeData.h"

#include "framework/table/TableManager.h"
#include "tables/FightDayCfg.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {
namespace {

constexpr int normalDifficulty = 1;

std::string RewardName(int chapter, int stage) { return fmt::format("{}-{}", chapter, stage); }

}   // namespace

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

void PastWarsData::ReceiveReward(int id, int index) { ReceivedList.Edit().push_back(RewardName(id, index)); }

bool PastWarsData::CheckRewardReveice(int id, int index) const {
    return std::ranges::find(ReceivedList.Get(), RewardName(id, index)) != ReceivedList->end();
}

void TrialTowerData::ResetData() {
    SweepTimes = 0;
    SweepAdTimes = 1;
    IsConfirmSkill = 0;
    FailedTimes = 0;
    SkillRandomTimes = 0;
    ExtraTimes = 0;
    InitLayerToday = 0;
    RepetLayerTimesToday = 0;
    Skills = {};
}

}   // namespace game
