/*
 * Checks the conversion between text, calendar dates and moments, which count seconds from
 * 1970-01-01 00:00:00 UTC. At goes from text through a Date to a moment and Shown goes back, so
 * both sides of a check can be readable text. The zone given to them shifts the calendar, not the
 * moment.
 */
#include "engine/text/Date.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

namespace {

int64_t At(std::string_view text, int zone = Utc) {
    // EXPECT_TRUE doesn't stop the test, so value_or supplies a plain Date where reading gave
    // none.
    const std::optional<Date> date = ReadDate(text, "yyyy-MM-dd HH:mm:ss");
    EXPECT_TRUE(date) << text;
    return MomentOf(date.value_or(Date{}), zone);
}

std::string Shown(int64_t moment, int zone = Utc) { return WriteDate(DateAt(moment, zone), "yyyy-MM-dd HH:mm:ss"); }

}   // namespace

TEST(Date, MomentsAndDatesConvertBothWays) {
    // Noon in Utc8 is 04:00 UTC: 1'704'067'200 for midnight plus 14'400 seconds.
    EXPECT_EQ(MomentOf(*ReadDate("202401011200", "yyyyMMddHHmm"), Utc8), 1'704'081'600);
    EXPECT_EQ(Shown(1'704'081'600, Utc8), "2024-01-01 12:00:00");
    EXPECT_EQ(Shown(-1), "1969-12-31 23:59:59");
    // A step of 13 days, 1 hour, 1 minute and 11 seconds changes the time of day too. The range
    // holds 1900 and 2100, which have no leap day, and 2000, which has one.
    for (int64_t moment = At("1899-12-30 05:06:07"); moment < At("2101-03-02 00:00:00");
         moment += SecondsPerDay * 13 + 3671)
        ASSERT_EQ(At(Shown(moment, Utc8), Utc8), moment);

    // Moments beyond the calendar stop at its last and first second; the zone's shift must not
    // overflow at the limits.
    EXPECT_EQ(Shown(std::numeric_limits<int64_t>::max(), Utc8), "9999-12-31 23:59:59");
    EXPECT_EQ(Shown(std::numeric_limits<int64_t>::min()), "0001-01-01 00:00:00");
}

TEST(Date, ReadsExactlyWhatTheFormSays) {
    struct Case {
        std::string_view text;
        std::string_view form;
        bool real;
    };
    // A sign in place of a digit is refused even though the length fits the form.
    const Case cases[] = {
        {"2024-02-29", "yyyy-MM-dd", true},
        {"2023-02-29", "yyyy-MM-dd", false},
        {"2024-13-01", "yyyy-MM-dd", false},
        {"2024-00-10", "yyyy-MM-dd", false},
        {"0000-01-01", "yyyy-MM-dd", false},
        {"2024-2-29", "yyyy-MM-dd", false},
        {"2024-02-29 ", "yyyy-MM-dd", false},
        {"2024/02/29", "yyyy-MM-dd", false},
        {"202412312359", "yyyyMMddHHmm", true},
        {"202412312400", "yyyyMMddHHmm", false},
        {"20241231235", "yyyyMMddHHmm", false},
        {"2024123123590", "yyyyMMddHHmm", false},
        {"+02412312359", "yyyyMMddHHmm", false},
        {"", "yyyyMMddHHmm", false},
        {"12/31/2024 23:59:59", "MM/dd/yyyy HH:mm:ss", true},
        {"31/12/2024 23:59:59", "MM/dd/yyyy HH:mm:ss", false},
        {"12/31/2024 23:59:60", "MM/dd/yyyy HH:mm:ss", false},
    };
    for (const Case& each : cases) {
        const std::optional<Date> date = ReadDate(each.text, each.form);
        EXPECT_EQ(date.has_value(), each.real) << each.text;
        // A refused text is compared with itself and passes; one that was read must be written
        // back unchanged.
        EXPECT_EQ(date ? WriteDate(*date, each.form) : each.text, each.text);
    }
}

TEST(Date, DaysAndWeeksTurnAtMidnightOfTheZone) {
    EXPECT_EQ(DayNumber(At("1970-01-02 00:00:00")), 1);
    // Days round down, so the second before 1970 belongs to day -1, not to day 0.
    EXPECT_EQ(DayNumber(-1), -1);
    EXPECT_EQ(DayNumber(At("1970-01-01 16:00:00"), Utc8), 1);
    EXPECT_EQ(Weekday(0), 4);
    // Sunday is 0. This is 23:59:59 on Sunday in Utc8, and one second later it is Monday.
    EXPECT_EQ(Weekday(At("2024-03-03 15:59:59"), Utc8), 0);
    EXPECT_EQ(Weekday(At("2024-03-03 16:00:00"), Utc8), 1);

    const auto next = [](auto function, std::string_view now) { return Shown(function(At(now, Utc8), Utc8), Utc8); };
    EXPECT_EQ(next(NextMidnight, "2024-02-28 23:59:59"), "2024-02-29 00:00:00");
    // The next turn is strictly later, even when now is exactly a midnight, a Monday or a month's
    // start.
    EXPECT_EQ(next(NextMidnight, "2024-02-29 00:00:00"), "2024-03-01 00:00:00");
    EXPECT_EQ(next(NextMonday, "2024-03-03 10:00:00"), "2024-03-04 00:00:00");
    EXPECT_EQ(next(NextMonday, "2024-03-04 00:00:00"), "2024-03-11 00:00:00");
    EXPECT_EQ(next(NextMonday, "2024-03-05 00:00:00"), "2024-03-11 00:00:00");
    EXPECT_EQ(next(NextMonth, "2024-01-31 12:00:00"), "2024-02-01 00:00:00");
    EXPECT_EQ(next(NextMonth, "2024-12-01 00:00:00"), "2025-01-01 00:00:00");
}
