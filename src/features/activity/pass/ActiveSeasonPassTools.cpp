#include "features/activity/pass/ActiveSeasonPassTools.h"

#include "data/blocks/ActiveSeasonPassData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/table/Rows.h"
#include "tables/SeasonPassCfg.h"

namespace game::ActiveSeasonPassTools {

using enum SeasonPassLevel;

namespace {

engine::PerRun<engine::OrderedMap<int, Levels>> allConfigs;   // by round

SeasonPassItem ItemOf(int level, SeasonPassLevel track, CfgArray<CfgArray<int>> reward) {
    const ActiveSeasonPassData& data = GetData<ActiveSeasonPassData>();
    return {.Lv = level,
            .Track = int(track),
            .Reward = PassRows::RewardsOf(reward),
            .IsFuncLock = track != SeasonPassFree && !OperationActivityManager::Ins().CheckSeasonBuy(track),
            .IsReached = data.SeasonCurLv.Get() >= level,
            .IsTaken = PassRows::IsTaken(data.AllReceiveRewards, level, int(track))};
}

}   // namespace

const Levels& GetCurSeasonCfgs() {
    const int round = OperationActivityManager::Ins().GetActivityInfo(EActivityType::SeasonPass).RoundID;
    if (const Levels* known = allConfigs->Find(round)) return *known;
    Levels& levels = (*allConfigs)[round];
    for (const SeasonPassCfg& row : AllRows<SeasonPassCfg>())
        if (row.SeasonId == round) levels.Set(row.Level, &row);
    if (levels.empty() && round != 0) engine::Log(engine::LogLevel::Error, "没有找到赛季配置:", round);
    return levels;
}

std::vector<SeasonPassStruct> GetLevelStates() {
    std::vector<SeasonPassStruct> states;
    for (const auto& [level, row] : GetCurSeasonCfgs())
        states.push_back({level,
                          {ItemOf(level, SeasonPassFree, row->Free), ItemOf(level, SeasonPassBase, row->Base),
                           ItemOf(level, SeasonPassPremium, row->Advanced)}});
    return states;
}

std::vector<SeasonPassItem> GetCanReceive() {
    std::vector<SeasonPassItem> due;
    for (const SeasonPassStruct& level : GetLevelStates())
        for (const SeasonPassItem& item : level.AllItem)
            if (item.CanReceive()) due.push_back(item);
    return due;
}

}   // namespace game::ActiveSeasonPassTools
