#include "features/ladder/SeasonCalendar.h"

#include "data/blocks/CalendarData.h"
#include "data/save/LocalDataManager.h"

#include <algorithm>

namespace game {
namespace {

// A season without a row can't be settled properly. So it waits for its row, but not for ever.
constexpr int64_t longestWait = 28 * int64_t{engine::SecondsPerDay};

CalendarData& Calendar() { return GetData<CalendarData>(); }
int64_t Now() { return CommonTools::GetUtcTimeStamp(); }

// Such a season was joined by a clock that was ahead, or the clock is behind now.
bool IsFuture(const SeasonDates* season) { return season && season->Start > Now(); }

}   // namespace

SeasonStanding JoinedSeason::Standing() const {
    if (_id == 0) return SeasonStanding::None;
    if (!HasEnded()) return SeasonStanding::Joined;
    return IsSettled(_id) ? SeasonStanding::Settled : SeasonStanding::Over;
}

bool JoinedSeason::Join() {
    const SeasonDates *next = FindRunning(), *joined = Find(_id);
    if (joined) Calendar().NoteSeason(_block, {joined->Id, joined->End});
    if (!next || (_id != 0 && !IsFuture(joined))) return false;
    // A season pays once. What he does in the rest of it counts for the next one.
    while (IsSettled(next->Id) && next != &_seasons.back()) ++next;
    if (next == joined) return false;
    // Whatever else happened in the future is forgotten.
    std::erase_if(Calendar().Seasons.Edit()[_block],
                  [this](const KnownSeason& known) { return !known.IsSettled && IsFuture(Find(known.Id)); });
    _id = next->Id;
    return Calendar().NoteSeason(_block, {next->Id, next->End});
}

void JoinedSeason::Leave() {
    Calendar().NoteSeason(_block, {_id, 0});
    for (KnownSeason& season : Calendar().Seasons.Edit()[_block])
        if (season.Id == _id) season.IsSettled = true;
    _id = 0;
}

const SeasonDates* JoinedSeason::Find(int id) const {
    const auto found = std::ranges::find(_seasons, id, &SeasonDates::Id);
    return found == _seasons.end() ? nullptr : &*found;
}

const SeasonDates* JoinedSeason::FindRunning() const {
    const auto found = std::ranges::find_if(_seasons, [](const SeasonDates& season) { return season.RunsAt(Now()); });
    return found == _seasons.end() ? nullptr : &*found;
}

bool JoinedSeason::IsSettled(int id) const {
    const KnownSeason* known = Calendar().FindSeason(_block, id);
    return known && known->IsSettled;
}

bool JoinedSeason::HasEnded() const {
    if (const SeasonDates* season = Find(_id)) return season->End <= Now();
    const KnownSeason* known = Calendar().FindSeason(_block, _id);
    return !known || known->End + longestWait <= Now();
}

}   // namespace game
