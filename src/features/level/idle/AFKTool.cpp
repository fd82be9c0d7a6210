#include "features/level/idle/AFKTool.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/LevelData.h"
#include "data/save/LocalDataManager.h"
#include "features/level/idle/AFKWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "tables/XLevelCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/ShowReward.h"

#include <algorithm>

namespace game::AFKTool {

int RewardInterval() { return std::max(DataManager::GlobalInt("AFKRewardInterval"), 1); }
int AccumulatedLimit() { return DataManager::GlobalInt("AFKAccumulatedLimit"); }
int AdTime() { return DataManager::GlobalInt("AFKADTime"); }
int RedTime() { return DataManager::GlobalInt("AFKReddotTime"); }

// The player's saved level may no longer be in the table.
const XLevelCfg& RewardLevel() {
    const auto levels = AllRows<XLevelCfg>();
    const XLevelCfg* passed = levels.Find(std::max(GetData<LevelData>().CurrentLevel - 1, 1));
    return passed ? *passed : levels[levels.size() - 1];
}

// If the clock was ahead when the player last took his rewards, they begin anew.
int ElapsedSeconds() {
    const int now = TimeManager::GetCurSeconds();
    LevelData& levels = GetData<LevelData>();
    if (levels.AFKTimeStamp > now) levels.UpdateAFKTiming(now);
    return now - levels.AFKTimeStamp;
}

int GetUnits(bool isAd) {
    if (isAd) return AdTime() / RewardInterval();
    const int accrued = std::min(ElapsedSeconds(), AccumulatedLimit()) / RewardInterval();
    return std::max(accrued - GetData<LevelData>().AFKRewardTimes, 0);
}

BaseReward GetCurBaseReward() {
    const RewardMap roll = DropBag::Of(RewardLevel().WaveReward).Roll();
    return {roll.Get(GameConfig::ItemId::Gold), roll.Get(GameConfig::ItemId::Exp)};
}

RewardMap GetAFkRewards(bool isAd) { return DropBag::Of(RewardLevel().WaveReward).Roll(GetUnits(isAd)); }

void CollectAFKRewards(bool isAd) {
    const RewardMap rewards = GetAFkRewards(isAd);
    LevelData& levels = GetData<LevelData>();
    if (isAd) {
        ++levels.AFKAdTimes;
    } else {
        levels.AFKRewardTimes = 0;
        levels.AFKRewards = RewardMap();
        levels.UpdateAFKTiming(TimeManager::GetCurSeconds());
    }
    SimTools::ShowReward({.RewardDic = rewards, .IsUpSpring = true}, TAEvents::NewResChangeReason::AFKReward, true);
    HideWindow<AFKPresenter>();
    CityEntries::Refresh("AFK");
}

bool AFKReddot() { return GetData<LevelData>().AFKTimeStamp != 0 && ElapsedSeconds() >= RedTime(); }

int GetGoldByTimes(int hours) { return hours * 3600 / RewardInterval() * GetCurBaseReward().Gold; }

}   // namespace game::AFKTool
