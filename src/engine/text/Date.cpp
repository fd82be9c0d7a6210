/*
 * Converts between moments, dates and text. A moment first becomes the wall clock of its zone,
 * that is, seconds with the zone added, and then a day number and the seconds within that day. The
 * way back subtracts the zone again in MidnightOf. Text is written and read by walking through a
 * form whose parts are found in one table, so both directions understand the same names.
 */
#include "engine/text/Date.h"

#include "engine/math/Numbers.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>

namespace engine {
namespace {

using std::chrono::day;
using std::chrono::days;
using std::chrono::month;
using std::chrono::sys_days;
using std::chrono::year;
using std::chrono::year_month_day;

constexpr Date earliest{.year = 1};
constexpr Date latest{9999, 12, 31, 23, 59, 59};

year_month_day CalendarDay(const Date& date) {
    return {year(date.year), month(unsigned(date.month)), day(unsigned(date.day))};
}

// The seconds that a clock on the wall of the zone shows, kept within the years that dates have.
int64_t WallClock(int64_t moment, int zone) {
    // MomentOf does not go through WallClock, so computing the bounds here cannot recurse. The
    // clamp also keeps the day number small enough for the int of WallDay.
    static const int64_t first = MomentOf(earliest);
    static const int64_t last = MomentOf(latest);
    return std::clamp(AddSaturated(moment, zone), first, last);
}

// Rounds down, not towards zero: one second before 1970 is day -1, not day 0.
int WallDay(int64_t wallClock) { return int(std::chrono::floor<days>(std::chrono::seconds(wallClock)).count()); }

// The day number is 64 bits wide because the product outgrows an int after day 24855, in 2038.
// With Utc8, midnight of day 0 is -28800.
int64_t MidnightOf(int64_t dayNumber, int zone) { return dayNumber * SecondsPerDay - zone; }

// A part of a date as its form names it.
struct Part {
    std::string_view name;
    int Date::*field;
};
constexpr std::array<Part, 6> parts{{{"yyyy", &Date::year},
                                     {"MM", &Date::month},
                                     {"dd", &Date::day},
                                     {"HH", &Date::hour},
                                     {"mm", &Date::minute},
                                     {"ss", &Date::second}}};

// Case matters: "MM" is the month, "mm" the minute. No name begins with another one, so the order
// of the table does not affect the match.
const Part* PartAt(std::string_view form) {
    const auto part = std::find_if(parts.begin(), parts.end(), [&](const Part& p) { return form.starts_with(p.name); });
    return part == parts.end() ? nullptr : &*part;
}

// Signs and blanks are refused, unlike in ParseInt. The counts come from the names of the parts,
// at most 4, so the value cannot overflow.
std::optional<int> ReadDigits(std::string_view text, size_t count) {
    if (text.size() < count) return {};
    int value = 0;
    for (char digit : text.substr(0, count)) {
        if (digit < '0' || digit > '9') return {};
        value = value * 10 + (digit - '0');
    }
    return value;
}

}   // namespace

bool IsReal(const Date& date) {
    const auto within = [](int value, int low, int high) { return value >= low && value <= high; };
    // The ranges come first because chrono's month and day hold small numbers, and one far out of
    // range might turn into a valid one. CalendarDay then rejects days that the month lacks, such
    // as February 29 in 2023.
    return within(date.year, earliest.year, latest.year) && within(date.month, 1, 12) && within(date.day, 1, 31) &&
           CalendarDay(date).ok() && within(date.hour, 0, 23) && within(date.minute, 0, 59) &&
           within(date.second, 0, 59);
}

Date DateAt(int64_t moment, int zone) {
    const int64_t wallClock = WallClock(moment, zone);
    const int dayNumber = WallDay(wallClock);
    // The zone is already in the wall clock, so midnight is taken in UTC here. The result lies
    // between 0 and 86399.
    const int second = int(wallClock - MidnightOf(dayNumber, Utc));
    const year_month_day calendar{sys_days(days(dayNumber))};
    return {int(calendar.year()),
            int(unsigned(calendar.month())),
            int(unsigned(calendar.day())),
            second / 3600,
            second / 60 % 60,
            second % 60};
}

// Does not check the time of day but adds it up: 24:00:00 gives the next midnight.
int64_t MomentOf(const Date& date, int zone) {
    const int64_t dayNumber = sys_days(CalendarDay(date)).time_since_epoch().count();
    return MidnightOf(dayNumber, zone) + int64_t(date.hour) * 3600 + int64_t(date.minute) * 60 + date.second;
}

int DayNumber(int64_t moment, int zone) { return WallDay(WallClock(moment, zone)); }

int Weekday(int64_t moment, int zone) {
    return int(std::chrono::weekday(sys_days(days(DayNumber(moment, zone)))).c_encoding());
}

// At exactly midnight this is the following one. For moment 0 and Utc8 the wall clock shows 08:00
// on day 0, so the result is 86400 - 28800 = 57600.
int64_t NextMidnight(int64_t moment, int zone) { return MidnightOf(DayNumber(moment, zone) + 1, zone); }

int64_t NextMonday(int64_t moment, int zone) {
    // Adding 6 makes Monday 0 and Sunday 6. Sunday thus gives 1 day, Saturday 2 and Monday 7,
    // never 0.
    const int daysAhead = 7 - (Weekday(moment, zone) + 6) % 7;
    return MidnightOf(DayNumber(moment, zone) + daysAhead, zone);
}

int64_t NextMonth(int64_t moment, int zone) {
    const Date date = DateAt(moment, zone);
    const bool yearEnds = date.month == 12;
    return MomentOf({date.year + yearEnds, yearEnds ? 1 : date.month + 1, 1}, zone);
}

std::string WriteDate(const Date& date, std::string_view form) {
    std::string text;
    while (!form.empty()) {
        const Part* part = PartAt(form);
        if (part) {
            // Pads with zeros to the length of the name: year 5 becomes "0005". A longer value is
            // not cut.
            text += fmt::format("{:0{}}", date.*part->field, part->name.size());
        } else {
            text += form.front();
        }
        form.remove_prefix(part ? part->name.size() : 1);
    }
    return text;
}

// Parts that the form does not name keep the defaults of Date: "12:30" read as "HH:mm" is 12:30 on
// 1970-01-01.
std::optional<Date> ReadDate(std::string_view text, std::string_view form) {
    Date date;
    while (!form.empty()) {
        const Part* part = PartAt(form);
        const size_t length = part ? part->name.size() : 1;
        if (part) {
            const std::optional<int> value = ReadDigits(text, length);
            if (!value) return {};
            date.*part->field = *value;
        } else if (!text.starts_with(form.front())) {
            return {};
        }
        // The checks above ensure that the text has at least this many characters left.
        text.remove_prefix(length);
        form.remove_prefix(length);
    }
    if (!text.empty() || !IsReal(date)) return {};
    return date;
}

}   // namespace engine
