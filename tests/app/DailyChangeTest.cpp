#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Clock.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

constexpr int64_t Noon = 20'000 * int64_t(86'400) + 43'200;

// How many days the player has played, after a while in the city.
int PlayFrom(const std::filesystem::path& device, int64_t now, std::chrono::seconds time) {
    GameDriver game(device);
    engine::Clock::SetDeviceNow(now);
    game.EnterCity();
    game.Step(time);
    return game::GetData<game::PlayerDB>().LoginDays;
}

}   // namespace

TEST(DailyChange, AClockThatJumpsBetweenTwoDaysBeginsEachOnce) {
    const TempFolder device;
    int daysPlayed = 0;
    for (const int day : {0, -2, 0, -2, 0, -2, 0}) daysPlayed = PlayFrom(device.Path(), Noon + day * 86'400, 1s);
    EXPECT_EQ(daysPlayed, 2);
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 365 * 86'400, 1s), 3);
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 86'400, 1s), 4) << "a clock that was a year ahead stops no day";
}

TEST(DailyChange, EachDayOfPlayCountsOnce) {
    const TempFolder device;
    EXPECT_EQ(PlayFrom(device.Path(), Noon, 5s), 1);
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 3600, 5s), 1);
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 43'200 - 60, 120s), 2);   // over midnight
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 43'200 + 60, 5s), 2);
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 43'200 - 2, 10s), 2);   // the clock was set back
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 9 * 86'400, 5s), 3);
}
