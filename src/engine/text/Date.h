#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A moment is a number of seconds since 1970-01-01 00:00:00 UTC. Its date depends on the zone, which is a fixed number
// of seconds ahead of UTC.
constexpr int Utc = 0;
constexpr int Utc8 = 8 * 3600;
constexpr int SecondsPerDay = 86'400;

struct Date {
    int year = 1970;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;

    bool operator==(const Date&) const = default;
};

// Whether the calendar has it, from the year 1 to 9999.
bool IsReal(const Date& date);

// Moments outside the years 1 to 9999 are clamped to that range.
Date DateAt(int64_t moment, int zone = Utc);
int64_t MomentOf(const Date& date, int zone = Utc);

int DayNumber(int64_t moment, int zone = Utc);   // 0 is 1970-01-01
int Weekday(int64_t moment, int zone = Utc);     // 0 is Sunday, 6 Saturday

// The first such midnight after the moment: on a Monday, the next Monday is a week ahead.
int64_t NextMidnight(int64_t moment, int zone = Utc);
int64_t NextMonday(int64_t moment, int zone = Utc);
int64_t NextMonth(int64_t moment, int zone = Utc);

// The form says what the text looks like, for example "yyyy-MM-dd", "yyyyMMddHHmm" or "MM/dd/yyyy HH:mm:ss". Reading is
// exact: every digit must be there, and the date must be real.
std::string WriteDate(const Date& date, std::string_view form);
std::optional<Date> ReadDate(std::string_view text, std::string_view form);

}   // namespace engine
