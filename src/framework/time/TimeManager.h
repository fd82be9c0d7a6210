#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "engine/text/Date.h"
#include "framework/hook/Hook.h"
#include "framework/manager/BaseManager.h"

#include <cstdint>
#include <vector>

namespace game {

// The steps that features run when a new day begins, in this order.
enum class DailyStep { Player, Tasks, Levels, Gifts, Settings, ArenaSeasonPass };

// Days are counted since 1970, weeks begin on Monday.
struct NewDay {
    int Last;   // the previous day on which the game was played; -1: never
    int Today;
    bool IsNewWeek;
};

// Hooks into the player's data. Without them the clock uses the device's time, as for a new player.
struct TimeHooks : HookSet<TimeHooks> {
    TimeHooks();

    OptionalHook<engine::Task<int64_t>()> ServerTime;
    OptionalHook<int()> LastDay{-1};
};

// The server's clock, and the change of its day at midnight UTC. Until the server's time is known it is the device's.
//
// A new date is noticed while the game runs, when it regains focus, and at the next start. A leap over several days is
// one change. A leap back is one too, unless it is shorter than ten minutes, and the days after it begin again. All
// managers then get OnDailyChange; work that needs a fixed order is a step here.
class TimeManager final : public BaseManager<TimeManager> {
public:
    // For the start-up, before the managers are created.
    static void SetSeconds(int64_t seconds);

    static int GetCurSeconds();   // since 1970
    static engine::Date GetCurDateTime() { return engine::DateAt(GetCurSeconds()); }
    static int GetCurDay() { return engine::DayNumber(GetCurSeconds()); }

    // The next midnight, and the seconds until then. While the day changes it is the midnight that has just passed.
    static int64_t Seconds2NextDay();
    static int GetSeconds2NextDay() { return int(Seconds2NextDay() - GetCurSeconds()); }

    // Asks the server again; the answer comes some frames later. With local time it takes the device's, at once.
    static void GetServerSceonds();
    static bool IsLocalTime();   // a preference: the device's clock counts, not the server's

    static bool IsDifWeek(int day1, int day2);

    // Features add their part of the daily change when they are registered.
    void AddStep(DailyStep place, engine::Callback<void(const NewDay&)> step);

    void Init() override;
    void OnFrame() override;
    void EnterScene(BaseScene* scene) override;
    void OnFocus(bool hasFocus) override;
    void OnDailyChange() override;

private:
    struct Step {
        DailyStep Place;
        engine::Callback<void(const NewDay&)> Run;
    };

    engine::Task<> Fetch();
    engine::Task<> StartFirstDay();
    void Apply(int64_t seconds);
    void CheckIsNextDay();
    void SetSceondsNextDay();
    void CallSteps(DailyStep place, const NewDay& day);
    void MarkLeaving();
    void AddTimeAway();

    int64_t _seconds = 0;
    int64_t _seconds2NextDay = 0;
    bool _isCorrectTime = false;      // the correct time is known or has been requested
    bool _isEndCorrectTime = false;   // it is known
    int _day = -1;                    // that began last; -1: before the first check
    float _timer = 0, _resTimer = 0;
    bool _hasFocus = true;
    bool _isInBattle = false;
    std::vector<Step> _steps;
    engine::Life _life;
};

}   // namespace game
