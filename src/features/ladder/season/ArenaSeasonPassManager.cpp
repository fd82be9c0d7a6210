#include "features/ladder/season/ArenaSeasonPassManager.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/items/ItemsData.h"
#include "data/save/LocalDataManager.h"
#include "features/ladder/SeasonManager.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/time/TimeManager.h"
#include "net/sdk/SdkTypes.h"
#include "tables/ArenaSeasonCfg.h"
#include "tables/ArenaSeasonPassCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {

using ArenaSeasonPassTools::GetCurSeasonCfgs;
using ArenaSeasonPassTools::Levels;
using enum ArenaSeasonPassLevel;

namespace {

constexpr int closedId = -1, moneyBuysPerSeason = 1;
constexpr int byExp = 0;   // for the analytics; a bought level reports the kind of its purchase

ArenaSeasonPassData& Data() { return GetData<ArenaSeasonPassData>(); }

bool Holds(const std::vector<int>& tracks, ArenaSeasonPassLevel track) {
    return std::ranges::count(tracks, int(track)) > 0;
}

bool IsFor(const OrderExtData& order, int goodId) { return order.Ext == std::to_string(goodId); }

void TrackLevel(int changeType) {
    Analytics::Track(TAEvents::ArenaseasonpassLevelChange,
                     TAParams::ArenaseasonpassLevelChange{changeType, Data().SeasonCurLv, Data().ActiveCenterId});
}

void ResetDaily() {
    if (Data().TodayExpNum != 0) Data().TodayExpNum = 0;
}

void RefreshSeasonState() { CityEntries::Refresh("ArenaSeasonPass"); }

}   // namespace

void ArenaSeasonPassManager::Init() {
    TimeManager::Ins().AddStep(DailyStep::ArenaSeasonPass, [](const NewDay&) { ResetDaily(); });
}

// The season may end, and the pass may be unlocked, while the player stays in one scene.
void ArenaSeasonPassManager::OnFrame() {
    if (!_second.Tick()) return;
    CheckUpdateSeason();
    if (std::exchange(_shownSeasonId, Data().ActiveCenterId) != Data().ActiveCenterId) RefreshSeasonState();
}

void ArenaSeasonPassManager::EnterScene(BaseScene*) {
    _sceneLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, [this] { RefreshSeasonExp(); }));
    CheckUpdateSeason();
}

bool ArenaSeasonPassManager::CheckSeasonOpen() {
    const ArenaSeasonCfg* season = SeasonManager::Ins().FindCurrentSeasonCfg();
    return season && season->ID == Data().ActiveCenterId;
}

CityProgress ArenaSeasonPassManager::GetProgress() {
    const Levels* levels = GetCurSeasonCfgs();
    const ArenaSeasonPassCfg* row = levels ? levels->Get(Data().SeasonCurLv) : nullptr;
    if (!row) return {};
    const int need = row->Need[1];
    return {row->Level, Data().SeasonFull == 1 ? need : GetData<ItemsData>().GetNumById(row->Need[0]), need};
}

bool ArenaSeasonPassManager::CheckSeasonBuy(ArenaSeasonPassLevel track) {
    return CheckSeasonOpen() && Holds(Data().AllBuy, track);
}

SeasonPassItem ArenaSeasonPassManager::GetItem(const ArenaSeasonPassCfg& row, ArenaSeasonPassLevel track) {
    return {.Lv = row.Level,
            .Track = int(track),
            .Reward = PassRows::RewardsOf(track == SeasonPassFree ? row.Free : row.Base),
            .IsFuncLock = track != SeasonPassFree && !CheckSeasonBuy(track),
            .IsReached = Data().SeasonCurLv >= row.Level,
            .IsTaken = PassRows::IsTaken(Data().AllReceiveRewards, row.Level, int(track))};
}

bool ArenaSeasonPassManager::CheckReceiveReward() {
    const Levels* levels = GetCurSeasonCfgs();
    if (!levels) return false;
    for (const auto& [level, row] : *levels)
        for (const ArenaSeasonPassLevel track : ArenaSeasonPassTools::Tracks)
            if (GetItem(*row, track).CanReceive()) return true;
    return false;
}

void ArenaSeasonPassManager::ReceiveReward(int level, ArenaSeasonPassLevel track, RewardMap& rewards) {
    const Levels* levels = GetCurSeasonCfgs();
    const ArenaSeasonPassCfg* row = levels ? levels->Get(level) : nullptr;
    if (!row) return;
    const SeasonPassItem item = GetItem(*row, track);
    if (!item.CanReceive()) return;
    Data().AllReceiveRewards.Edit()[level].push_back(int(track));
    for (const ItemsStruct& reward : item.Reward) rewards[reward.Id] += reward.Num;
}

bool ArenaSeasonPassManager::CanBuyLv(ArenaSeasonPassBuyLv kind) {
    const Levels* levels = GetCurSeasonCfgs();
    return levels && Data().SeasonCurLv + ArenaSeasonPassTools::GetBuyLvCount(kind) <= levels->Keys().back();
}

int ArenaSeasonPassManager::GetMoneyBuyLvRemainTimes() {
    return CheckSeasonOpen() ? moneyBuysPerSeason - Data().MoneyBuyTimes : 0;
}

void ArenaSeasonPassManager::CheckBuyLv(ArenaSeasonPassBuyLv kind) {
    const Levels* levels = GetCurSeasonCfgs();
    if (!levels) return;
    const int level = Data().SeasonCurLv + ArenaSeasonPassTools::GetBuyLvCount(kind), last = levels->Keys().back();
    Data().SeasonCurLv = std::min(level, last);
    if (level > last) Data().SeasonFull = 1;
    TrackLevel(int(kind));
    RefreshSeasonState();
}

bool ArenaSeasonPassManager::MustWait(const OrderExtData& extData) {
    CheckUpdateSeason();   // a late order can come before the first scene
    if (IsFor(extData, GameConfig::Purchase::ArenaSeasonPassLvId)) return !CanBuyLv(ArenaSeasonPassBuyLv::Level1);
    return IsFor(extData, GameConfig::Purchase::ArenaSeasonPassBaseId) &&
           (!CheckSeasonOpen() || CheckSeasonBuy(SeasonPassBase));
}

bool ArenaSeasonPassManager::Delivery(const OrderExtData& extData) {
    if (MustWait(extData)) return false;
    if (IsFor(extData, GameConfig::Purchase::ArenaSeasonPassLvId)) {
        CheckBuyLv(ArenaSeasonPassBuyLv::Level4);
        Data().MoneyBuyTimes = Data().MoneyBuyTimes + 1;
        return true;
    }
    if (!IsFor(extData, GameConfig::Purchase::ArenaSeasonPassBaseId)) return false;
    Data().AllBuy.Edit().push_back(int(SeasonPassBase));
    RefreshSeasonState();
    return true;
}

void ArenaSeasonPassManager::TrackExp(int itemId, int num, std::string_view reason) {
    const ArenaSeasonCfg* season = SeasonManager::Ins().FindCurrentSeasonCfg();
    if (!season || itemId != season->ExpItem) return;
    const bool isFromBattle = reason == TAEvents::NewResChangeReason::FightEndMain;
    Analytics::Track(TAEvents::ArenaseasonpassExpChange,
                     TAParams::ArenaseasonpassExpChange{isFromBattle, Data().SeasonCurLv, season->ID, num});
}

void ArenaSeasonPassManager::CheckUpdateSeason() {
    const bool isUnlocked = SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::ArenaSeasonPass);
    const ArenaSeasonCfg* season = isUnlocked ? SeasonManager::Ins().FindCurrentSeasonCfg() : nullptr;
    Data().CheckSeasonUpdate(season ? season->ID : closedId);
}

// The player's stock of the experience item is the progress within the current level. The last level doesn't use it up.
void ArenaSeasonPassManager::RefreshSeasonExp() {
    const Levels* levels = GetCurSeasonCfgs();
    if (!levels) return;
    ItemsData& items = GetData<ItemsData>();
    while (const ArenaSeasonPassCfg* row = levels->Get(Data().SeasonCurLv)) {
        if (items.GetNumById(row->Need[0]) < row->Need[1]) break;
        if (!levels->Has(row->Level + 1)) {
            if (Data().SeasonFull != 1) Data().SeasonFull = 1;
            break;
        }
        Data().SeasonCurLv = row->Level + 1;
        items.AddItem(row->Need[0], -row->Need[1], {});
        TrackLevel(byExp);
    }
    RefreshSeasonState();
}

}   // namespace game
