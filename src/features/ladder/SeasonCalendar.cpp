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

}   // namespace

SeasonStanding JoinedSeason::Standing() const {
    if (_id == 0) return SeasonStanding::None;
    if (!HasEnded()) return SeasonStanding::Joined;
    const KnownSeason* known = Calendar().FindSeason(_block, _id);
    if (known && known->IsSettled) return SeasonStanding::Settled;
    // Was the player in the running season before? Then the clock was behind when he joined this one.
    return WasLeftOpen(FindRunning()) ? SeasonStanding::Joined : SeasonStanding::Over;
}

bool JoinedSeason::Join() {
    const SeasonDates *running = FindRunning(), *joined = Find(_id);
    const SeasonStanding standing = Standing();
    if (!running || standing == SeasonStanding::Over || standing == SeasonStanding::Settled) return false;
    if (joined) Calendar().NoteSeason(_block, {joined->Id, joined->End});
    const bool goesOn = joined ? joined->RunsAt(Now()) : !HasEnded();
    if (standing == SeasonStanding::Joined && goesOn) return false;

    const auto isLater = [running](const SeasonDates& season) { return season.Start > running->Start; };
    const bool hasSeenLater = std::ranges::any_of(_seasons, [&](const SeasonDates& season) {
        return isLater(season) && Calendar().FindSeason(_block, season.Id);
    });
    _id = running->Id;
    return Calendar().NoteSeason(_block, {running->Id, running->End}) && !hasSeenLater;
}

void JoinedSeason::Leave() {
    Calendar().NoteSeason(_block, {_id, 0});
    for (KnownSeason& season : Calendar().Seasons.Edit()[_block])
        if (season.Id == _id) season.IsSettled = true;
    // A season that has not begun was joined by a clock that was ahead.
    std::erase_if(Calendar().Seasons.Edit()[_block], [this](const KnownSeason& known) {
        const SeasonDates* season = known.IsSettled ? nullptr : Find(known.Id);
        return season && season->Start > Now();
    });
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

bool JoinedSeason::HasEnded() const {
    if (const SeasonDates* season = Find(_id)) return season->End <= Now();
    const KnownSeason* known = Calendar().FindSeason(_block, _id);
    return !known || known->End + longestWait <= Now();
}

bool JoinedSeason::WasLeftOpen(const SeasonDates* season) const {
    const KnownSeason* known = season ? Calendar().FindSeason(_block, season->Id) : nullptr;
    return known && !known->IsSettled;
}

}   // namespace game
