#include "server/ServerClock.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

constexpr double year = 365, in2000 = -9900;   // in days, like all times here

struct Start {
    double Machine, Told;
};

class ServerClockTest : public testing::Test {
protected:
    double Now(server::ServerClock& clock) { return double(clock.NowMs() - origin) / dayMs; }
    double StartAt(double day) {
        machine = day;
        server::ServerClock clock(store, machineNow);
        return Now(clock);
    }

    static constexpr int64_t dayMs = 86'400'000, origin = 1'797'408'000'000;   // 2026-12-16 08:00
    TempFolder folder;
    server::Store store{folder / "server"};
    double machine = 0;
    std::function<int64_t()> machineNow = [this] { return origin + std::llround(machine * dayMs); };
};

}   // namespace

TEST_F(ServerClockTest, IsRightAgainAfterEveryMistake) {
    const std::vector<std::pair<std::string, std::vector<Start>>> sequences{
        {"behind", {{5, 5}, {in2000, 5}, {-2, 5}, {5.1, 5.1}, {-30, 5.1}, {6, 6}}},
        {"behind for hours, as time goes on", {{5, 5}, {-2, 5}, {-1.9, 5.1}, {-1.6, 5.4}, {6, 6}}},
        {"a dead battery, and a day of play", {{5, 5}, {in2000, 5}, {in2000 + 0.9, 5.9}, {in2000 + 1.8, 6.8}, {7, 7}}},
        {"half a year behind, then a month", {{5, 5}, {-175, 5}, {-25, 5}, {5.5, 5.5}}},
        {"hours ahead", {{5, 5}, {5.4, 5.4}, {5.1, 5.4}, {6, 6}}},
        {"days ahead", {{5, 5}, {15, 15}, {5.1, 15}, {5.2, 15.1}, {6, 6}, {7, 7}}},
        {"days ahead, played weekly", {{5, 5}, {42, 42}, {12, 42}, {19, 19}}},
        {"a year ahead", {{5, 5}, {6 + year, 6 + year}, {6.1, 6.1}, {7, 7}, {6, 7}, {8, 8}}},
        {"a year ahead, then minutes behind", {{5, 5}, {6 + year, 6 + year}, {4.99, 5}, {5.1, 5.1}}},
        {"a year ahead, then behind", {{5, 5}, {6 + year, 6 + year}, {in2000, 6 + year}, {-1, 6 + year}, {6.1, 6.1}}},
        {"a year ahead for days", {{5, 5}, {6 + year, 6 + year}, {7 + year, 7 + year}, {8, 7 + year}, {9, 9}}},
        {"back after a year", {{5, 5}, {year, year}, {year + 1, year + 1}, {year - 9, year + 1}, {year + 2, year + 2}}},
        {"played every two months", {{5, 5}, {65, 65}, {125, 125}, {55, 125}, {185, 185}}}};
    for (const auto& [name, starts] : sequences) {
        store.Run([](server::Store::Texts& texts) { texts.Remove("clock"); });
        for (const Start& start : starts) EXPECT_NEAR(StartAt(start.Machine), start.Told, 1e-6) << name;
    }
}

TEST_F(ServerClockTest, IsOneForAllServersOfAFolder) {
    server::ServerClock one(store, machineNow), other(store, machineNow);
    machine = 5;
    EXPECT_EQ(Now(one), 5);
    EXPECT_EQ(Now(other), 5);
    machine = -3;
    EXPECT_EQ(Now(one), 5);
    machine = -2.75;
    EXPECT_EQ(Now(other), 5.25);
    EXPECT_EQ(Now(one), 5.25);
    machine = 5.5;
    EXPECT_EQ(Now(one), 5.5);
    EXPECT_EQ(Now(other), 5.5);
}

TEST_F(ServerClockTest, BeginsNoEarlierThanTheGame) { EXPECT_GT(StartAt(in2000), -3 * year); }
