#include "features/activity/OperationActivityManager.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/CalendarData.h"
#include "data/items/ItemsData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/text/Date.h"
#include "features/activity/ActivityFeatures.h"
#include "features/activity/pass/ActiveSeasonPassTools.h"
#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/scene/BaseScene.h"
#include "framework/table/Rows.h"
#include "tables/ActiveCenterCfg.h"
#include "ui_common/tools/CommonTools.h"

namespace game {

using engine::Log;
using engine::LogLevel;

namespace {

bool IsCity(const BaseScene* scene) { return scene && scene->Name() == CommonConfig::SceneConfig::SimSceneName; }

auto& Stored() { return GetData<OperationActivityData>().ActivityDatas; }

// A row can be used again with other dates, so the end of an activity names it.
void PutAside(EActivityType type, const ActivityData& activity) {
    const ActivityFeature* feature = FindActivityFeature(type);
    if (!feature) return;
    const DataBlock& block = feature->Data();
    ClosedProgress progress{block.Name(), activity.EndTimestamp, block.ToJSON()};
    if (const auto* cfg = FindRow<ActiveCenterCfg>(activity.ActivityId)) {
        for (const int item : cfg->EndDeleteItem) progress.Items.Set(item, GetData<ItemsData>().GetNumById(item));
        progress.GiftTimes = feature->GetGiftTimes(cfg->RoundID);
    }
    GetData<CalendarData>().PutAside(std::move(progress));
}

void TakeBack(EActivityType type, const ActivityData& activity) {
    const ActivityFeature* feature = FindActivityFeature(type);
    if (!feature) return;
    const auto progress = GetData<CalendarData>().TakeBack(feature->Data(), activity.EndTimestamp);
    if (!progress) return;
    for (const auto& [item, count] : progress->Items) GetData<ItemsData>().AddItem(item, count, {});
    for (const auto& [gift, times] : progress->GiftTimes) PlayerManager::Ins().UpdateGiftTimes(gift, times);
}

int64_t Days(int count) { return int64_t(count) * engine::SecondsPerDay; }

// The time at which the player has been registered for as long as the row asks.
int64_t SeniorityTime(const ActiveCenterCfg& cfg) {
    return PlayerManager::Ins().GetRegistTimestamp() + Days(cfg.RegisterDuration);
}

// Returns 0 and logs an error if the row has no readable start.
int64_t StartOf(const ActiveCenterCfg& cfg) {
    if (!cfg.Time.empty()) return CommonTools::FormatUtc8Time(cfg.Time);
    if (cfg.RegisterDuration >= 1) return SeniorityTime(cfg);
    Log(LogLevel::Error, "活动id", cfg.ID, "注册时间和开始时间都没配 检查");
    return 0;
}

// The schedule ignores rows without a date.
std::optional<int64_t> ScheduledEnd(const ActiveCenterCfg& cfg) {
    if (cfg.Time.empty()) return std::nullopt;
    return OperationActivityManager::CalActivityLoop(cfg);
}

}   // namespace

OperationActivityManager::OperationActivityManager() = default;
OperationActivityManager::~OperationActivityManager() = default;

void OperationActivityManager::EnterScene(BaseScene* scene) {
    if (!IsCity(scene)) return;
    UpdateAllOperationActivites();
    _cityLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, ActiveSeasonPassTools::RefreshSeasonExp));
}

void OperationActivityManager::ExitScene(BaseScene* scene) {
    if (IsCity(scene)) _cityLife.Renew();
}

void OperationActivityManager::OnFrame() {
    if (_second.Tick()) OnTick();
}

// The city updates its buttons' countdowns itself. Only the red dot needs a refresh here, when an activity ends before
// its group.
void OperationActivityManager::OnTick() {
    for (const EActivityType type : std::vector(_running)) {
        if (GetRemainTimeWithType(type) > 0) continue;
        std::erase(_running, type);
        RefreshReddotWithType(type);
    }
}

void OperationActivityManager::UpdateAllOperationActivites() {
    RemoveCityEntries();
    _activityShow.clear();
    _endTimes.clear();
    ActiveFindTreasureTool::SetTreasureRewards();
    const OpenRows open = FindOpenRows();
    CloseFinishedActivities(open);
    OpenDueActivities(open);
    _running = _endTimes.Keys();
    RegisterCityEntries();
    // The player may have gained experience in a battle, or before the pass began.
    ActiveSeasonPassTools::RefreshSeasonExp();
}

OperationActivityManager::OpenRows OperationActivityManager::FindOpenRows() {
    OpenRows open;
    for (const ActiveCenterCfg& cfg : AllRows<ActiveCenterCfg>()) {
        const std::optional<int64_t> end = ScheduledEnd(cfg);
        if (!end) continue;
        const auto type = EActivityType(cfg.ActiveType);
        if (open.Add(type, &cfg))
            _endTimes.Set(type, *end);
        else
            Log(LogLevel::Error, cfg.ID, "和", open.Get(type)->ID, "活动时间重叠，请检查活动配置");
    }
    return open;
}

// What the player has begun is over only when its own end has passed, or when it must make way for the next of its
// type. An activity whose row is missing today, or not open, is only hidden.
void OperationActivityManager::CloseFinishedActivities(const OpenRows& openRows) {
    for (const int type : Stored()->Keys()) {
        const ActivityData stored = Stored()->Get(type);
        const ActiveCenterCfg* open = openRows.Get(EActivityType(type));
        const bool goesOn = open ? open->ID == stored.ActivityId && StartOf(*open) < stored.EndTimestamp
                                 : CommonTools::GetUtcTimeStamp() < stored.EndTimestamp;
        if (goesOn) continue;
        Stored().Edit().Remove(type);
        PutAside(EActivityType(type), stored);
        OnActivityClose(EActivityType(type), stored.ActivityId);
    }
}

void OperationActivityManager::OpenDueActivities(const OpenRows& openRows) {
    for (const auto& [type, cfg] : openRows) {
        const ActivityData data{cfg->ID, engine::ClampToInt(_endTimes.Get(type))};
        const ActivityData* stored = Stored()->Find(int(type));
        if (!stored) {
            Stored().Edit().Set(int(type), data);
            OnActivityOpen(type, cfg->ID);
            TakeBack(type, data);
        } else if (stored->EndTimestamp != data.EndTimestamp) {
            Stored().Edit().Set(int(type), data);
        }
        SetActivityShow(type, *cfg);
    }
}

std::optional<int64_t> OperationActivityManager::CalActivityLoop(const ActiveCenterCfg& cfg) {
    if (GetData<PlayerDB>().MaxCupNum.Get() < cfg.NeedTrophy) return std::nullopt;
    const int64_t now = CommonTools::GetUtcTimeStamp();
    if (cfg.RegisterDuration >= 1 && now < SeniorityTime(cfg)) return std::nullopt;
    const int64_t start = StartOf(cfg), end = start + Days(cfg.Duration);
    if (start == 0 || now < start || now >= end) return std::nullopt;
    return end;
}

void OperationActivityManager::OnActivityOpen(EActivityType type, int activeCfgId) {
    const ActivityFeature* feature = FindActivityFeature(type);
    if (!feature) return;
    feature->ResetGifts(activeCfgId);   // closing the last activity couldn't, if its row was no longer in the table
    feature->Life().OnActivityOpen(type, activeCfgId);
}

void OperationActivityManager::OnActivityClose(EActivityType type, int activeCfgId) {
    ResetActivityItem(activeCfgId);
    if (const ActivityFeature* feature = FindActivityFeature(type)) feature->Life().OnActivityClose(type, activeCfgId);
}

void OperationActivityManager::ResetActivityItem(int activityId) {
    const auto* cfg = FindRow<ActiveCenterCfg>(activityId);
    if (!cfg) return;
    SimDataManager& items = SimDataManager::Ins();
    for (const int id : cfg->EndDeleteItem)
        if (const int count = items.GetResItemNum(id); count > 0)
            items.ChangeResItemNum(id, -count, TAEvents::NewResChangeReason::ActivityItemReset);
}

bool OperationActivityManager::IsActivityOpen(EActivityType type) const { return Stored()->Has(int(type)); }

int64_t OperationActivityManager::GetActivityEndTime(EActivityType type) const {
    return Stored()->Get(int(type)).EndTimestamp;
}

const ActiveCenterCfg* OperationActivityManager::FindOpenRow(EActivityType type) const {
    const ActivityData* stored = Stored()->Find(int(type));
    return stored ? FindRow<ActiveCenterCfg>(stored->ActivityId) : nullptr;
}

ActivityInfo OperationActivityManager::GetActivityInfo(EActivityType type) const {
    const ActiveCenterCfg* cfg = FindOpenRow(type);
    if (!cfg) return {};
    if (cfg->RoundID == 0) Log(LogLevel::Error, "检查ActiveCenterCfg表 id", cfg->ID, " 的RoundID字段");
    return {.Icon = std::string(cfg->ActiveIcon),
            .Title = std::string(cfg->ActiveName),
            .Des = std::string(cfg->ActiveDis),
            .ActiveUI = std::string(cfg->ActiveUI),
            .RoundID = cfg->RoundID,
            .RuleDes = std::string(cfg->ActiveRule)};
}

int OperationActivityManager::GetRemainTimeWithType(EActivityType type) const {
    const int64_t* end = _endTimes.Find(type);
    return end ? engine::ClampToInt(*end - CommonTools::GetUtcTimeStamp()) : 0;
}

int OperationActivityManager::GetSortWithType(EActivityType type) const {
    const ActiveCenterCfg* cfg = FindOpenRow(type);
    return cfg ? SortOf(*cfg) : 0;
}

int64_t OperationActivityManager::GetStartTimeByID(int id) {
    const auto* cfg = FindRow<ActiveCenterCfg>(id);
    return cfg ? StartOf(*cfg) : 0;
}

}   // namespace game
