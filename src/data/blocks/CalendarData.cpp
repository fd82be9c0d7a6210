#include "data/blocks/CalendarData.h"

#include "data/player/PlayerDB.h"
#include "data/record/DBNameConfig.h"
#include "data/save/LocalDataManager.h"
#include "engine/json/Json.h"
#include "framework/time/TimeManager.h"

#include <algorithm>
#include <cstdlib>

namespace game {
namespace {

constexpr size_t remembered = 30;
constexpr std::string_view playedDay = "Day";

template <class T>
void AddLatest(std::vector<T>& list, T entry) {
    list.push_back(std::move(entry));
    if (list.size() > remembered) list.erase(list.begin());
}

}   // namespace

CalendarData::CalendarData() : DataBlock(DBNameConfig::CalendarDBName) {}

bool CalendarData::HasBegun(std::string_view kind, int period) const {
    const std::vector<int>* begun = Begun->Find(kind);
    return begun && std::ranges::count(*begun, period) > 0;
}

bool CalendarData::Begin(std::string_view kind, int period) {
    if (HasBegun(kind, period)) return false;
    AddLatest(Begun.Edit()[kind], period);
    return true;
}

// An old save only knows its last day.
std::vector<int> CalendarData::PlayedDays() const {
    std::vector<int> days = Begun->Get(playedDay);
    const int last = GetData<PlayerDB>().LastLoginTime;
    if (days.empty() && last >= 0) days.push_back(last);
    return days;
}

void CalendarData::BeginDay(int day) {
    for (const int played : PlayedDays()) Begin(playedDay, played);
    Begin(playedDay, day);
}

int CalendarData::NearestPlayedDay(int day) const {
    const std::vector<int> days = PlayedDays();
    const auto nearest = std::ranges::min_element(days, {}, [day](int played) { return std::abs(played - day); });
    return nearest == days.end() ? -1 : *nearest;
}

// Of two days, the older one counts.
int CalendarData::UsualDay() const {
    constexpr size_t judged = 5;
    std::vector<int> days = PlayedDays();
    if (days.empty()) return TimeManager::GetCurDay();
    if (days.size() > judged) days.erase(days.begin(), days.end() - judged);
    if (days.size() % 2 == 0) days.pop_back();
    const auto middle = days.begin() + int(days.size() / 2);
    std::ranges::nth_element(days, middle);
    return *middle;
}

bool CalendarData::IsClockBehind() const { return TimeManager::GetCurDay() < UsualDay(); }

const KnownSeason* CalendarData::FindSeason(std::string_view block, int id) const {
    const std::vector<KnownSeason>* seasons = Seasons->Find(block);
    if (!seasons) return nullptr;
    const auto found = std::ranges::find(*seasons, id, &KnownSeason::Id);
    return found == seasons->end() ? nullptr : &*found;
}

bool CalendarData::NoteSeason(std::string_view block, const KnownSeason& season) {
    if (FindSeason(block, season.Id)) return false;
    AddLatest(Seasons.Edit()[block], season);
    return true;
}

void CalendarData::PutAside(ClosedProgress progress) { AddLatest(Closed.Edit(), std::move(progress)); }

std::optional<ClosedProgress> CalendarData::TakeBack(DataBlock& block, int periodId) {
    const auto found = std::ranges::find_if(Closed.Get(), [&](const ClosedProgress& closed) {
        return closed.Name == block.Name() && closed.PeriodId == periodId;
    });
    if (found == Closed->end()) return std::nullopt;
    ClosedProgress progress = *found;
    Closed.Edit().erase(found);
    const std::optional<engine::Json> stored = engine::ParseJson(progress.Block);
    if (!stored || !block.Read(*stored)) return std::nullopt;
    block.OnPropertyChanged();
    return progress;
}

}   // namespace game
