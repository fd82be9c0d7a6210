#include "features/activity/pass/ActiveSeasonPassTools.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/items/ItemsData.h"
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

SeasonPassItem ItemOf(int level, SeasonPassLevel track, CfgArray<CfgArray<int>> reward) {
    const ActiveSeasonPassData& data = GetData<ActiveSeasonPassData>();
    return {.Lv = level,
            .Track = int(track),
            .Reward = PassRows::RewardsOf(reward),
            .IsFuncLock = track != SeasonPassFree && !CheckSeasonBuy(track),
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

bool CheckReceiveReward() { return !GetCanReceive().empty(); }

void ReceiveReward(int expLv, SeasonPassLevel level) {
    GetData<ActiveSeasonPassData>().AllReceiveRewards.Edit()[expLv].push_back(int(level));
}

bool CheckSeasonBuy(SeasonPassLevel level) {
    return std::ranges::count(GetData<ActiveSeasonPassData>().AllBuy.Get(), int(level)) > 0;
}

void BuySeasonPass(SeasonPassLevel level) { GetData<ActiveSeasonPassData>().AllBuy.Edit().push_back(int(level)); }

void RefreshSeasonExp() {
    if (CheckSeasonBtnState() == BtnState::Lock) return;
    const Levels& levels = GetCurSeasonCfgs();
    auto& level = GetData<ActiveSeasonPassData>().SeasonCurLv;
    // Doesn't use SimDataManager, because its event would call this function again.
    ItemsData& items = GetData<ItemsData>();
    while (levels.Has(level.Get()) && levels.Has(level.Get() + 1)) {
        const CfgArray<int>& need = levels.Get(level.Get())->Need;
        if (items.GetNumById(need[0]) < need[1]) break;
        ++level;
        items.SubItem(need[0], need[1], TAEvents::NewResChangeReason::ActiveSeasonPassUpgrade);
        Analytics::Track(TAEvents::SeasonPassLevel, TAParams::SeasonPassLevel{level.Get()});
    }
    OperationActivityManager::Ins().RefreshReddotWithType(EActivityType::SeasonPass);
}

BtnState CheckSeasonBtnState() {
    if (OperationActivityManager::Ins().GetRemainTimeWithType(EActivityType::SeasonPass) < 1 ||
        GetCurSeasonCfgs().empty())
        return BtnState::Lock;
    return CheckReceiveReward() ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

}   // namespace game::ActiveSeasonPassTools
