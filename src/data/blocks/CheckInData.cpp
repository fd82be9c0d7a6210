#include "data/blocks/CheckInData.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/items/ItemEffects.h"
#include "data/record/DBNameConfig.h"
#include "framework/table/TableManager.h"
#include "framework/time/TimeManager.h"
#include "tables/CheckInComplexCfg.h"
#include "tables/CheckInDayCfg.h"

#include <algorithm>

namespace game {
namespace {

constexpr int withoutLimit = 99;   // a RefreshTime

bool MayGoOn(const CheckInComplexCfg& config, const CheckInGroupInfo& info) {
    return config.RefreshTime == withoutLimit || info.curLoop <= config.RefreshTime;
}

int DaysOf(const CheckInComplexCfg& config, const CheckInGroupInfo& info) {
    return int(CheckInData::GetRewardConfigList(config.GroupID, info.curLoop + 1).size());
}

bool WasClaimed(const CheckInGroupInfo& info, int day) { return std::ranges::count(info.dates, day) > 0; }

// A calendar that begins in the future was begun by a clock that was ahead.
bool IsOver(const CheckInComplexCfg& config, const CheckInGroupInfo& info, int today) {
    const int days = DaysOf(config, info);
    if (days == 0 || info.dates.empty()) return false;
    if (!CheckInData::IsCalendar(config)) return int(info.dates.size()) >= days && !WasClaimed(info, today);
    return today < info.dates.front() || today - info.dates.front() >= days;
}

// The rewards are rolled again, only for the report.
void TaTrack(const CheckInComplexCfg& config, const CheckInGroupInfo& info, int dayTime) {
    const CheckInDayCfg* day = CheckInData::GetRewardConfigByDay(config.GroupID, info.curLoop + 1, dayTime);
    if (!day) return;
    TAParams::CheckIn event{config.CheckInType, int(info.dates.size()), info.loopCount + 1, {}};
    for (const ItemsStruct& reward : ItemEffects::Ins().RollBag(day->DayReward, ""))
        event.checkin_reward.push_back({reward.Id, reward.Num});
    Analytics::Track(TAEvents::CheckIn, event);
}

}   // namespace

CheckInData::CheckInData() : DataBlock(DBNameConfig::CheckInDBName) {}

bool CheckInData::CanCheckIn(int type) const {
    const CheckInComplexCfg* config = GetCheckGroupConfigByType(type);
    const CheckInGroupInfo info = CheckInDict->Get(type);
    if (!config || !MayGoOn(*config, info)) return false;
    const int today = TimeManager::GetCurDay();
    if (WasClaimed(info, today)) return false;
    return IsCalendar(*config) ? !IsOver(*config, info, today) : int(info.dates.size()) <= DaysOf(*config, info);
}

int CheckInData::CheckIn(int type) {
    GetCheckIn(type);
    if (!CanCheckIn(type)) return -1;
    const CheckInComplexCfg& config = *GetCheckGroupConfigByType(type);
    const int today = TimeManager::GetCurDay();
    CheckInGroupInfo& info = CheckInDict.Edit()[type];
    info.dates.push_back(today);
    const int place = IsCalendar(config) ? today - info.dates.front() + 1 : int(info.dates.size());
    TaTrack(config, info, place);
    return IsCalendar(config) ? place - 1 : place;
}

std::optional<CheckInGroupInfo> CheckInData::GetCheckIn(int type) {
    const CheckInComplexCfg* config = GetCheckGroupConfigByType(type);
    if (!config) return std::nullopt;
    if (IsOver(*config, CheckInDict->Get(type), TimeManager::GetCurDay())) ResetCheckIn(type);
    return CheckInDict->Get(type);
}

void CheckInData::ResetCheckIn(int type) {
    CheckInGroupInfo& info = CheckInDict.Edit()[type];
    info.dates.clear();
    ++info.curLoop;
    ++info.loopCount;
}

const CheckInComplexCfg* CheckInData::GetCheckGroupConfigByType(int type) {
    for (const CheckInComplexCfg& row : TableManager::Ins().GetTable<CheckInComplexCfg>())
        if (row.CheckInType == type) return &row;
    return nullptr;
}

bool CheckInData::IsCalendar(const CheckInComplexCfg& config) { return config.DayType == 1; }

int CheckInData::GetLastRewardLoop(int gid) {
    int last = 0;
    for (const CheckInDayCfg& row : TableManager::Ins().GetTable<CheckInDayCfg>())
        if (row.GroupID == gid) last = std::max(last, row.Loop);
    return last;
}

std::vector<const CheckInDayCfg*> CheckInData::GetRewardConfigList(int gid, int loop) {
    const int rewardLoop = std::min(loop, GetLastRewardLoop(gid));
    std::vector<const CheckInDayCfg*> days;
    for (const CheckInDayCfg& row : TableManager::Ins().GetTable<CheckInDayCfg>())
        if (row.GroupID == gid && row.Loop == rewardLoop) days.push_back(&row);
    return days;
}

const CheckInDayCfg* CheckInData::GetRewardConfigByDay(int gid, int loop, int dayTime) {
    for (const CheckInDayCfg& row : TableManager::Ins().GetTable<CheckInDayCfg>())
        if (row.GroupID == gid && row.Loop == loop && row.DayTime == dayTime) return &row;
    return nullptr;
}

bool CheckInData::HasRefreshTime(int type) const {
    const CheckInComplexCfg* config = GetCheckGroupConfigByType(type);
    return config && MayGoOn(*config, CheckInDict->Get(type));
}

}   // namespace game
