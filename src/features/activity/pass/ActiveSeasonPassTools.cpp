#include "features/activity/pass/ActiveSeasonPassTools.h"

#include "data/blocks/ActiveSeasonPassData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/table/Rows.h"
#include "tables/SeasonPassCfg.h"

#include <algorithm>

namespace game::ActiveSeasonPassTools {

using enum SeasonPassLevel;

namespace {

engine::PerRun<engine::OrderedMap<int, Levels>> allConfigs;   // by round

SeasonPassItem StateOf(int level, SeasonPassLevel track, CfgArray<CfgArray<int>> reward) {
    const ActiveSeasonPassData& data = GetData<ActiveSeasonPassData>();
    SeasonPassItem item{.Reward = reward, .Lv = level, .Grade = track};
    item.IsFuncLock = track != SeasonPassFree && !OperationActivityManager::Ins().CheckSeasonBuy(track);
    if (item.IsFuncLock || data.SeasonCurLv.Get() < level) return item;
    const std::vector<int>* taken = data.AllReceiveRewards->Find(level);
    const bool isTaken = taken && std::ranges::count(*taken, int(track)) > 0;
    item.State = isTaken ? SeasonPassState::Received : SeasonPassState::CanReceive;
    return item;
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
                          {StateOf(level, SeasonPassFree, row->Free), StateOf(level, SeasonPassBase, row->Base),
                           StateOf(level, SeasonPassPremium, row->Advanced)}});
    return states;
}

std::vector<SeasonPassItem> GetCanReceive() {
    std::vector<SeasonPassItem> due;
    for (const SeasonPassStruct& level : GetLevelStates())
        for (const SeasonPassItem& item : level.AllItem)
            if (item.State == SeasonPassState::CanReceive) due.push_back(item);
    return due;
}

}   // namespace game::ActiveSeasonPassTools
