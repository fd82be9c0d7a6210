#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/AppState.h"
#include "engine/core/Clock.h"
#include "framework/time/TimeManager.h"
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

TEST(DailyChange, AWrongClockBeginsNoDayTwiceAndStopsNone) {
    const TempFolder device;
    int daysPlayed = 0;
    for (const int day : {0, -2, 0, -2, 0, -2, 0}) daysPlayed = PlayFrom(device.Path(), Noon + day * 86'400, 1s);
    EXPECT_EQ(daysPlayed, 1);
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 365 * 86'400, 1s), 2);
    EXPECT_EQ(PlayFrom(device.Path(), Noon + 86'400, 1s), 3) << "a clock that was a year ahead stops no day";
}

TEST(DailyChange, FollowsTheServersClockWhileTheGameRuns) {
    GameDriver game;
    engine::Clock::SetDeviceNow(Noon);
    game.EnterCity();
    struct Return {
        std::string When;
        int Device, Day, DaysPlayed;   // in days
    };
    for (const Return& at : {Return{"the clock is set back", -2, 0, 1},
                             {"the computer slept for a day", 1, 1, 2},
                             {"the computer slept for a month", 31, 31, 3},
                             {"the clock is set a year ahead", 400, 400, 4},
                             {"and back", 31, 31, 5}}) {
        engine::Clock::SetDeviceNow(Noon + at.Device * 86'400 + 10);
        engine::detail::appState->SetFocus(false);
        engine::detail::appState->SetFocus(true);
        game.Step(1s);
        EXPECT_EQ(game::TimeManager::GetCurDay(), 20'000 + at.Day) << at.When;
        EXPECT_EQ(game::GetData<game::PlayerDB>().LoginDays, at.DaysPlayed) << at.When;
    }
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
