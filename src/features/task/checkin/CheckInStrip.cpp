#include "features/task/checkin/CheckInStrip.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/CheckInData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Completion.h"
#include "framework/sound/SoundManager.h"
#include "framework/time/TimeManager.h"
#include "tables/CheckInComplexCfg.h"
#include "tables/CheckInDayCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"

#include <algorithm>

namespace game::CheckInStrip {

namespace {

using enum CheckInState;

bool IsCalendar() { return CheckInData::IsCalendar(*CheckInData::GetCheckGroupConfigByType(CheckInType)); }

CheckInState StateOf(int index, const std::vector<int>& dates) {
    if (dates.empty()) return index == 0 ? CheckInState::CanCheckIn : NotCheckIn;
    const int today = TimeManager::GetCurDay();
    const auto wasClaimed = [&](int day) { return std::ranges::count(dates, day) > 0; };
    if (IsCalendar() ? wasClaimed(dates.front() + index) : index < int(dates.size())) return CheckIn;
    const bool isToday = IsCalendar() ? dates.front() + index == today : index == int(dates.size());
    return isToday && GetData<CheckInData>().CanCheckIn(CheckInType) ? CheckInState::CanCheckIn : NotCheckIn;
}

// The display of the latest claim. It outlives the window.
engine::PerRun<std::optional<engine::Completion<>>> rewardShown;

engine::Task<> GrantAndShow(ShowRewardStruct show, engine::Completion<> shown) {
    const std::string reason(TAEvents::NewResChangeReason::SignReward);
    co_await SimTools::ShowRewardAsync(std::move(show), reason, true);
    shown.Resolve();
}

}   // namespace

std::vector<CheckInItem> GetItems() {
    std::vector<CheckInItem> items;
    const std::optional<CheckInGroupInfo> info = GetData<CheckInData>().GetCheckIn(CheckInType);
    if (!info) return items;
    const int group = CheckInData::GetCheckGroupConfigByType(CheckInType)->GroupID;
    const std::vector<const CheckInDayCfg*> rows = CheckInData::GetRewardConfigList(group, info->curLoop + 1);
    if (rows.size() != Days) return items;
    for (const CheckInDayCfg* row : rows)
        items.push_back({StateOf(int(items.size()), info->dates), RewardTools::GetRewardsByBagIDNew(row->DayReward)});
    return items;
}

bool CanCheckIn() {
    CheckInData& data = GetData<CheckInData>();
    data.GetCheckIn(CheckInType);   // replaces a strip that has ended
    return data.CanCheckIn(CheckInType);
}

std::optional<size_t> Claim() {
    const int place = GetData<CheckInData>().CheckIn(CheckInType);
    if (place < 0) return std::nullopt;
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    CityEntries::Refresh("CheckIn7");
    return size_t(IsCalendar() ? place : place - 1);   // the record counts the days of a calendar from 0
}

void ShowReward(ShowRewardStruct show) { Detach(GrantAndShow(std::move(show), rewardShown->emplace())); }

engine::Task<> WaitFinish() {
    const std::optional<engine::Completion<>> shown = std::exchange(*rewardShown, std::nullopt);
    if (shown) co_await *shown;
}

}   // namespace game::CheckInStrip
