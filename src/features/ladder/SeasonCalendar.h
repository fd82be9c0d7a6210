#pragma once

#include "data/record/Property.h"
#include "engine/core/collection/StableSort.h"
#include "engine/text/Date.h"
#include "framework/table/Rows.h"
#include "ui_common/tools/CommonTools.h"

#include <cstdint>
#include <string>
#include <vector>

namespace game {

// A season runs strictly between its start and its end, in seconds since 1970.
struct SeasonDates {
    int Id = 0;
    int64_t Start = 0, End = 0;

    bool RunsAt(int64_t moment) const { return Start < moment && moment < End; }
};

enum class SeasonStanding {
    None,     // the player is in no season
    Joined,   // his season goes on
    Over,     // it must be settled
    Settled   // it is over, but was settled before, by a clock that was ahead
};

// The season that the player has joined, of any kind. Here is the one rule for all kinds: it is over only when its own
// end has passed, and it is settled only once. So neither a clock that was ahead nor a table without its row can end it
// early or pay it twice. CalendarData remembers the seasons under the name of the player's block.
class JoinedSeason {
public:
    JoinedSeason(const std::string& block, Property<int>& id, const std::vector<SeasonDates>& seasons)
        : _block(block), _id(id), _seasons(seasons) {}

    SeasonStanding Standing() const;
    // Joins the running season, or the next one that has not paid him yet. Does nothing while he is in one that has
    // begun. Returns true if he has never been in it.
    bool Join();
    void Leave();   // after the settlement

private:
    const SeasonDates* Find(int id) const;
    const SeasonDates* FindRunning() const;
    bool IsSettled(int id) const;
    bool HasEnded() const;

    const std::string& _block;
    Property<int>& _id;   // 0: none
    const std::vector<SeasonDates>& _seasons;
};

// Finds seasons by the server's clock in a table with the columns StartTime and EndTime (the length in days). The
// look-ups return null if there is no such season.
template <class Row>
class SeasonCalendar {
public:
    static int64_t StartOf(const Row& row) { return CommonTools::FormatUtc8Time(row.StartTime); }
    static int64_t EndOf(const Row& row) { return StartOf(row) + row.EndTime * int64_t{engine::SecondsPerDay}; }

    const Row* FindRunning() {
        const int64_t now = CommonTools::GetUtcTimeStamp();
        for (const SeasonDates& season : Seasons())
            if (season.RunsAt(now)) return FindRow<Row>(season.Id);
        return nullptr;
    }

    const Row* FindLastStarted() {
        const int64_t now = CommonTools::GetUtcTimeStamp();
        int last = 0;
        for (const SeasonDates& season : Seasons())
            if (season.Start <= now) last = season.Id;
        return FindRow<Row>(last);
    }

    const Row* FindRunningOrNext() {
        const int64_t now = CommonTools::GetUtcTimeStamp();
        for (const SeasonDates& season : Seasons())
            if (now < season.End) return FindRow<Row>(season.Id);
        return nullptr;
    }

    // `player` is his block for these seasons, with the property JoinSeasonID.
    template <class Block>
    JoinedSeason JoinedBy(Block& player) {
        return {player.Name(), player.JoinSeasonID, Seasons()};
    }

private:
    // Ordered by start. The dates are parsed once, because every item gain asks for the season.
    const std::vector<SeasonDates>& Seasons() {
        if (!_seasons.empty()) return _seasons;
        for (const Row& row : AllRows<Row>()) _seasons.push_back({row.ID, StartOf(row), EndOf(row)});
        engine::StableSortBy(_seasons, [](const SeasonDates& season) { return season.Start; });
        return _seasons;
    }

    std::vector<SeasonDates> _seasons;
};

}   // namespace game
