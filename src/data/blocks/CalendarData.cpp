#include "data/blocks/CalendarData.h"

#include "data/record/DBNameConfig.h"
#include "engine/json/Json.h"

#include <algorithm>

namespace game {
namespace {

constexpr size_t remembered = 30;

template <class T>
void AddLatest(std::vector<T>& list, T entry) {
    list.push_back(std::move(entry));
    if (list.size() > remembered) list.erase(list.begin());
}

}   // namespace

CalendarData::CalendarData() : DataBlock(DBNameConfig::CalendarDBName) {}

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
