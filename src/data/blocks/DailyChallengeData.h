#pragma once

#include "data/record/DataBlock.h"
#include "framework/define/GameConfig.h"

#include <vector>

namespace game {

// The daily challenge, as chance has set it up for today. DailyChallengeManager owns the rules.
class DailyChallengeData : public DataBlock {
public:
    DailyChallengeData();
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

}   // namespace game
