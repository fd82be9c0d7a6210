#include "engine/app/AppState.h"
#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Completion.h"
#include "framework/FrameworkRun.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/time/TimeManager.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

constexpr int64_t Day = engine::SecondsPerDay;
constexpr int64_t Friday = 20'000 * Day;   // 2024-10-04

class TimeTest : public testing::Test {
protected:
    TimeTest() {
        engine::DevicePreferences().Remove(PlayerPrefsDefine::IsLocalTime);
        game::TimeHooks::Ins().LastDay = [this] { return playedOn; };
        game::TimeHooks::Ins().ServerTime = [this]() -> engine::Task<int64_t> { return Answer(server); };
        Clock().AddStep(DailyStep::Tasks, [](const NewDay& day) {
            EXPECT_LE(TimeManager::GetSeconds2NextDay(), Day);
            Note(day.IsNewWeek ? "week" : "day");
        });
        Clock().AddStep(DailyStep::Player, [this](const NewDay& day) {
            playedOn = day.Today;
            Note("player");
        });
        changes = ZaveDedi::StrEventMgr().Add(ZKLiteEventConfig::Time::DailyChange,
                                              [](const engine::Args&) { Clock().OnDailyChange(); });
    }

    static TimeManager& Clock() { return TimeManager::Ins(); }
    static engine::Task<int64_t> Answer(engine::Completion<int64_t> time) { co_return co_await time; }

    void Start(int64_t now, int lastDay) {
        playedOn = lastDay;
        TimeManager::SetSeconds(now);
        Clock().Init();
    }
    void Pass(double seconds) {
        for (double left = seconds; left > 1e-6; left -= 0.25) {
            run.loop.Frame(0.25);
            Clock().OnFrame();
        }
    }
    // The window is minimised.
    void Leave() {
        Clock().OnFocus(false);
        engine::detail::appState->SetPaused(true);
    }
    // The server's answer takes a moment.
    void Return(int64_t now) {
        server = {};
        engine::detail::appState->SetPaused(false);
        Clock().OnFocus(true);
        Pass(0.5);
        server.Resolve(now);
        Pass(2);
    }

    FrameworkRun run;
    int playedOn = -1;
    engine::Completion<int64_t> server;
    engine::Subscription changes;
};

}   // namespace

TEST_F(TimeTest, AStartChangesTheDayUnlessItHasChanged) {
    struct {
        const char* Name;
        int LastDay;
        std::string Changes;
    } const cases[] = {{"the first start", -1, "player week"},
                       {"the same day", 20'000, ""},
                       {"yesterday", 19'999, "player day"},
                       {"last Sunday", 19'995, "player week"},
                       {"a year ago", 19'635, "player week"},
                       {"the clock was a day ahead", 20'001, "player day"},
                       {"the clock was a week ahead", 20'007, "player week"}};
    for (const auto& c : cases) {
        Start(Friday + 5, c.LastDay);
        EXPECT_EQ(TakeNotes(), c.Changes) << c.Name;
    }
    Start(Friday + Day - 5, 20'001);
    EXPECT_EQ(TakeNotes(), "") << "the clock stood a few seconds further";
}

TEST_F(TimeTest, MidnightChangesTheDayOnceAndMondayTheWeek) {
    Start(Friday + Day - 2, 20'000);
    bool isHeard = false;
    const auto event = ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [&] {
        isHeard = true;
        EXPECT_LE(TimeManager::GetSeconds2NextDay(), 0);   // still to the midnight that has passed
    });
    Pass(1);
    EXPECT_FALSE(isHeard);
    EXPECT_EQ(TimeManager::GetSeconds2NextDay(), 1);
    Pass(3);
    EXPECT_TRUE(isHeard);
    EXPECT_EQ(TakeNotes(), "player day");
    EXPECT_EQ(TimeManager::GetSeconds2NextDay(), Day - 2);
    EXPECT_EQ(TimeManager::GetCurDateTime(), (engine::Date{2024, 10, 5, 0, 0, 2}));

    TimeManager::SetSeconds(Friday + 3 * Day - 1);   // Sunday: the clock jumped over a midnight
    EXPECT_EQ(TakeNotes(), "player day");
    Pass(2);
    EXPECT_EQ(TakeNotes(), "player week");
}

TEST_F(TimeTest, AMidnightPassedAwayIsMadeUpForOnce) {
    Start(Friday + Day - 60, 20'000);
    Leave();
    Pass(300);
    EXPECT_EQ(TakeNotes(), "");
    Return(Friday + Day + 240);
    EXPECT_EQ(TakeNotes(), "player day");

    // The clock here was ahead of the server's, which has that midnight still before it.
    Leave();
    Return(Friday + Day - 3);
    Pass(10);
    EXPECT_EQ(TakeNotes(), "");
    EXPECT_EQ(TimeManager::GetCurDay(), 20'001);
    EXPECT_EQ(TimeManager::Seconds2NextDay(), Friday + 2 * Day) << "countdowns run to the coming midnight";

    // Midnight strikes while the server is asked.
    TimeManager::SetSeconds(Friday + 2 * Day - 1);
    server = {};
    Clock().OnFocus(true);
    Pass(3);
    EXPECT_EQ(TakeNotes(), "player day");
    server.Resolve(Friday + 2 * Day + 2);
    Pass(3);
    EXPECT_EQ(TakeNotes(), "");
}

TEST_F(TimeTest, RunsOnWhileTheGameIsPaused) {
    Start(Friday, 20'000);
    engine::Clock::SetTimeScale(0);
    Pass(5);
    EXPECT_EQ(TimeManager::GetCurSeconds(), Friday + 5);
    Clock().OnFocus(false);
    Pass(20);
    EXPECT_EQ(TimeManager::GetCurSeconds(), Friday + 25) << "the window is still visible";
    Leave();
    Pass(40);
    EXPECT_EQ(TimeManager::GetCurSeconds(), Friday + 25) << "minimised";
    Return(Friday + 65);
    Pass(5);
    EXPECT_GT(TimeManager::GetCurSeconds(), Friday + 70);

    // After a long frame the clock catches up second by second.
    const int before = TimeManager::GetCurSeconds();
    run.loop.Frame(4);
    Clock().OnFrame();
    EXPECT_EQ(TimeManager::GetCurSeconds(), before + 1);
    Pass(1);
    EXPECT_GE(TimeManager::GetCurSeconds(), before + 4);

    // After a night on standby it asks the server.
    server = {};
    server.Resolve(Friday + 30'000);
    run.loop.Frame(28'000);
    Clock().OnFrame();
    EXPECT_EQ(TimeManager::GetCurSeconds(), Friday + 30'000);
    engine::Clock::SetTimeScale(1);
}

TEST_F(TimeTest, TheDeviceServesUntilTheServerIsKnownAndWhenItIsPreferred) {
    engine::Clock::SetDeviceNow(Friday + 100);
    EXPECT_EQ(TimeManager::GetCurSeconds(), Friday + 100);
    server.Resolve(Friday + 7);
    EXPECT_EQ(TimeManager::GetCurSeconds(), Friday + 7);
    engine::DevicePreferences().Set(PlayerPrefsDefine::IsLocalTime, 1);
    TimeManager::GetServerSceonds();
    EXPECT_EQ(TimeManager::GetCurSeconds(), Friday + 100);
}
