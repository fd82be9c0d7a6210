#include "data/PlayerFixture.h"
#include "data/analytics/Analytics.h"
#include "data/blocks/CheckInData.h"
#include "data/items/ItemEffects.h"

using game::CheckInData;
using game::GetData;

namespace {

// Types 1 and 2 have three rewards in their first loop, two in the second. Type 1 loses missed days. Type 3 ends after
// its second loop, type 4 has no rewards.
class CheckInTest : public PlayerFixture {
protected:
    CheckInTest()
        : PlayerFixture({{"CheckInComplex",
                          "ID^CheckInType^GroupID^DayType^RefreshTime\nint^int^int^int^int\n"
                          "1^1^7^1^99\n2^2^7^2^99\n3^3^7^2^0\n4^4^8^2^99\n"},
                         {"CheckInDay",
                          "ID^GroupID^Loop^DayTime^DayReward\nint^int^int^int^int\n"
                          "1^7^1^1^11\n2^7^1^2^12\n3^7^1^3^13\n4^7^2^1^21\n5^7^2^2^22\n"}}) {
        game::ItemEffects::Ins().RollBag = [](int, std::string_view) { return std::vector<game::ItemsStruct>(); };
    }

    // What check-ins on these days give, counted from the first. The window looks at the state before it offers one.
    std::vector<int> CheckInOn(std::initializer_list<int> days, int type) {
        std::vector<int> places;
        for (const int d : days) {
            SetNow(start + d * day);
            GetData<CheckInData>().GetCheckIn(type);
            const bool isOffered = GetData<CheckInData>().CanCheckIn(type);
            places.push_back(GetData<CheckInData>().CheckIn(type));
            EXPECT_EQ(isOffered, places.back() != -1) << "day " << d;
        }
        return places;
    }
    game::CheckInGroupInfo Info(int type) { return GetData<CheckInData>().CheckInDict->Get(type); }

    const int64_t start = now;
};

}   // namespace

TEST_F(CheckInTest, EachDayCountsOnceAndMissedDaysOnlyWhereTheyAreLost) {
    EXPECT_EQ(CheckInOn({0, 0, 2, 3, 4}, 1), (std::vector{0, -1, 2, 0, 1})) << "day 3 begins the next loop";
    EXPECT_EQ(CheckInOn({0, 0, 2, 9, 9, 10}, 2), (std::vector{1, -1, 2, 3, -1, 1}));
    EXPECT_EQ(Info(2).curLoop, 1);
    EXPECT_EQ(Info(2).loopCount, 1);
    EXPECT_EQ(GetData<CheckInData>().GetRewardConfigList(7, 5).size(), 2u) << "the last loop comes again";
}

TEST_F(CheckInTest, ADateAheadDoesNotBlockTheDaysBeforeIt) {
    EXPECT_EQ(CheckInOn({365, 0, 0, 1, 2}, 2), (std::vector{1, 2, -1, 3, 1}));
    EXPECT_EQ(CheckInOn({365, 0, 0, 1, 2}, 1), (std::vector{0, 0, -1, 1, 0}));
}

TEST_F(CheckInTest, SomeTypesEnd) {
    EXPECT_EQ(CheckInOn({0, 1, 2, 3, 4}, 3), (std::vector{1, 2, 3, -1, -1}));
    EXPECT_FALSE(GetData<CheckInData>().HasRefreshTime(3));
    EXPECT_EQ(CheckInOn({0}, 99), std::vector{-1}) << "there is no such type";
    EXPECT_FALSE(GetData<CheckInData>().GetCheckIn(99));
}

// While a table lacks the rewards, the loops would run through and the type would end.
TEST_F(CheckInTest, WithoutRewardsNoLoopEnds) {
    CheckInOn({0, 1, 2}, 4);
    EXPECT_EQ(Info(4).curLoop, 0);
}

TEST_F(CheckInTest, IsReportedWithTheRewardOfItsDay) {
    std::vector<std::string> reports;
    game::AnalyticsHooks::Ins().Track = [&](std::string_view event, std::string properties, bool) {
        reports.push_back(std::string(event) + properties);
    };
    game::ItemEffects::Ins().RollBag = [](int bag, std::string_view) {
        return std::vector<game::ItemsStruct>{{nullptr, 100002, bag}};
    };
    CheckInOn({0, 2}, 1);
    EXPECT_EQ(reports, (std::vector<std::string>{R"(check_in{"checkin_type":1,"checkin_day":1,"checkin_loop":1,)"
                                                 R"("checkin_reward":[{"resource_id":100002,"resource_num":11}]})",
                                                 R"(check_in{"checkin_type":1,"checkin_day":2,"checkin_loop":1,)"
                                                 R"("checkin_reward":[{"resource_id":100002,"resource_num":13}]})"}));
}
