#pragma once

#include "engine/core/collection/StableSort.h"
#include "engine/text/Date.h"
#include "framework/table/Rows.h"
#include "ui_common/tools/CommonTools.h"

#include <cstdint>
#include <vector>

namespace game {

// Finds seasons by the server's clock in a table with the columns StartTime and EndTime (the length in days). A season
// runs strictly between its start and its end. The look-ups return null if there is no such season.
template <class Row>
class SeasonCalendar {
public:
    // In seconds since 1970.
    static int64_t StartOf(const Row& row) { return CommonTools::FormatUtc8Time(row.StartTime); }
    static int64_t EndOf(const Row& row) { return StartOf(row) + row.EndTime * int64_t{engine::SecondsPerDay}; }

    const Row* FindRunning() {
        const int64_t now = CommonTools::GetUtcTimeStamp();
        for (const Season& season : Seasons())
            if (season.Start < now && now < season.End) return season.Config;
        return nullptr;
    }

    const Row* FindLastStarted() {
        const int64_t now = CommonTools::GetUtcTimeStamp();
        const Row* last = nullptr;
        for (const Season& season : Seasons())
            if (season.Start <= now) last = season.Config;
        return last;
    }

    const Row* FindRunningOrNext() {
        const int64_t now = CommonTools::GetUtcTimeStamp();
        for (const Season& season : Seasons())
            if (now < season.End) return season.Config;
        return nullptr;
    }

private:
    struct Season {
        const Row* Config;
        int64_t Start, End;
    };

    // Ordered by start. The dates are parsed once, because every item gain asks for the season.
    const std::vector<Season>& Seasons() {
        if (!_seasons.empty()) return _seasons;
        for (const Row& row : AllRows<Row>()) _seasons.push_back({&row, StartOf(row), EndOf(row)});
        engine::StableSortBy(_seasons, [](const Season& season) { return season.Start; });
        return _seasons;
    }

    std::vector<Season> _seasons;
};

}   // namespace game
