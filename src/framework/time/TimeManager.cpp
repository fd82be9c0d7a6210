#include "framework/time/TimeManager.h"

#include "engine/app/App.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/math/Numbers.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/scene/BaseScene.h"

#include <algorithm>

namespace game {
namespace {

using engine::Clock;
using engine::DevicePreferences;

// A smaller value is no valid time.
constexpr int64_t leastSeconds = 100'000;

// After a longer frame, such as the first one after the computer slept, the server is asked for the time.
constexpr float longestFrame = 30;

// By which the server's time can be behind ours.
constexpr int64_t longestDelay = 600;

}   // namespace

bool TimeManager::IsLocalTime() { return DevicePreferences().GetInt(PlayerPrefsDefine::IsLocalTime) == 1; }

void TimeManager::SetSeconds(int64_t seconds) {
    Ins()._isCorrectTime = true;
    Ins().Apply(IsLocalTime() ? Clock::DeviceNow() : seconds);
}

int TimeManager::GetCurSeconds() {
    if (!Ins()._isCorrectTime) GetServerSceonds();
    return engine::ClampToInt(Ins()._seconds > leastSeconds ? Ins()._seconds : Clock::DeviceNow());
}

int64_t TimeManager::Seconds2NextDay() {
    if (Ins()._seconds2NextDay == 0) Ins().SetSceondsNextDay();
    return Ins()._seconds2NextDay;
}

void TimeManager::GetServerSceonds() { Spawn(Ins()._life, Ins().Fetch()); }

bool TimeManager::IsDifWeek(int day1, int day2) {
    const auto [first, last] = std::minmax(day1, day2);
    const auto weekday = [](int day) { return (day + 3) % 7; };   // from Monday
    return last - first > 6 || weekday(last) < weekday(first);
}

TimeHooks::TimeHooks() {
    ServerTime = []() -> engine::Task<int64_t> { co_return Clock::DeviceNow(); };
}

void TimeManager::AddStep(DailyStep place, engine::Callback<void(const NewDay&)> step) {
    _steps.push_back({place, std::move(step)});
}

engine::Task<> TimeManager::Fetch() {
    _isCorrectTime = true;
    int64_t seconds = Clock::DeviceNow();
    if (!IsLocalTime()) seconds = co_await TimeHooks::Ins().ServerTime();
    Apply(seconds);
}

void TimeManager::Apply(int64_t seconds) {
    _seconds = seconds;
    _isEndCorrectTime = true;
    if (_day >= 0) CheckIsNextDay();
    SetSceondsNextDay();
}

void TimeManager::SetSceondsNextDay() { _seconds2NextDay = engine::NextMidnight(GetCurSeconds()); }

// The server's time may be a little behind ours, so the clock can pass the same midnight twice. The second time starts
// no new day, but the countdown must still move on to the next midnight.
void TimeManager::CheckIsNextDay() {
    const int today = GetCurDay();
    if (today != _day && engine::DayNumber(GetCurSeconds() + longestDelay) != _day) {
        _day = today;
        ZaveDedi::StrEventMgr().Notify(ZKLiteEventConfig::Time::DailyChange);
    }
    SetSceondsNextDay();
}

void TimeManager::Init() {
    SetSceondsNextDay();
    Spawn(_life, StartFirstDay());
}

// The time is known already at a normal start: all of it then happens within Init.
engine::Task<> TimeManager::StartFirstDay() {
    while (!_isEndCorrectTime) co_await engine::NextFrame();
    AddTimeAway();
    _day = TimeHooks::Ins().LastDay();
    CheckIsNextDay();
}

void TimeManager::OnFrame() {
    if (engine::App::IsPaused()) return;   // the server is asked when the focus returns
    if (Clock::UnscaledDt() > longestFrame) {
        _timer = 0;
        return GetServerSceonds();
    }
    _timer += Clock::UnscaledDt();
    _resTimer += Clock::UnscaledDt();
    if (_timer >= 1) {   // one second a frame; after a long frame the next ones catch up
        _timer -= 1;
        ++_seconds;
        if (_day >= 0) CheckIsNextDay();
    }
    if (_resTimer >= 60) {
        _resTimer -= 60;
        if (_hasFocus) MarkLeaving();
    }
}

void TimeManager::EnterScene(BaseScene* scene) {
    _isInBattle = scene && scene->Name() == GameConfig::SceneConfig::CombatSceneName;
}

void TimeManager::OnFocus(bool hasFocus) {
    _hasFocus = hasFocus;
    if (!hasFocus) {
        MarkLeaving();
        engine::SavePreferences();
        return;
    }
    GetServerSceonds();
    ZaveDedi::EventMgr().Send(EventConfig::AppFocusOn);
    AddTimeAway();
}

void TimeManager::OnDailyChange() {
    const int last = TimeHooks::Ins().LastDay(), today = GetCurDay();
    const bool isMonday = engine::Weekday(GetCurSeconds()) == 1;
    const NewDay day{last, today, isMonday || IsDifWeek(last, today)};
    CallSteps(DailyStep::Player, day);
    ZaveDedi::EventMgr().Send(EventConfig::OnLogin);
    for (const DailyStep place :
         {DailyStep::Tasks, DailyStep::Levels, DailyStep::Gifts, DailyStep::Settings, DailyStep::ArenaSeasonPass})
        CallSteps(place, day);
    ZaveDedi::EventMgr().Send(EventConfig::DailyChange);
}

void TimeManager::CallSteps(DailyStep place, const NewDay& day) {
    for (const Step& step : _steps)
        if (step.Place == place) engine::CallGuarded("the daily change", [&] { step.Run(day); });
}

void TimeManager::MarkLeaving() { DevicePreferences().Set(PlayerPrefsDefine::OffLineTime, GetCurSeconds()); }

// Counts the seconds for which the player left a battle.
void TimeManager::AddTimeAway() {
    if (!_isInBattle) return;
    const int now = GetCurSeconds(), left = DevicePreferences().GetInt(PlayerPrefsDefine::OffLineTime, now);
    DevicePreferences().Set(PlayerPrefsDefine::TotalOffTime,
                            DevicePreferences().GetInt(PlayerPrefsDefine::TotalOffTime) + now - left);
}

}   // namespace game
