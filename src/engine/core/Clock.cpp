/*
 * Advances game and unscaled time by the frame lengths it is given, and reads the system's clocks
 * only for real and device time. Reset starts a run and chooses virtual or real time. BeginFrame
 * then moves both times, and a physics step replaces Dt with the fixed step until EndPhysicsStep
 * restores the frame's value. A device clock that was set holds until the next Reset.
 */
#include "engine/core/Clock.h"

#include "engine/core/BootClock.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <optional>

namespace engine {
namespace {

struct DeviceClock {
    int64_t ms;   // at unscaled time `at`
    double at;
    int32_t zoneOffsetSeconds;
};

bool isVirtual = true;
BootClock::time_point start;
std::optional<DeviceClock> setClock;

}   // namespace

double Clock::RealTime() {
    if (isVirtual) return _unscaledTime;
    return std::chrono::duration<double>(BootClock::now() - start).count();
}

int64_t Clock::DeviceNowMs() {
    if (setClock) return setClock->ms + int64_t((_unscaledTime - setClock->at) * 1000);
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int32_t Clock::ZoneOffsetSeconds() {
    if (setClock) return setClock->zoneOffsetSeconds;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return int32_t(local.tm_gmtoff);
}

int32_t Clock::StandardZoneOffsetSeconds() {
    if (setClock) return setClock->zoneOffsetSeconds;
    // tzset fills `timezone`, which counts seconds west of UTC, hence the minus.
    tzset();
    return int32_t(-timezone);
}

void Clock::SetDeviceNow(int64_t seconds, int32_t zoneOffsetSeconds) {
    setClock = DeviceClock{seconds * 1000, _unscaledTime, zoneOffsetSeconds};
}

void Clock::Reset(bool virtualTime) {
    isVirtual = virtualTime;
    start = BootClock::now();
    setClock.reset();
    _dt = _unscaledDt = _frameDt = 0;
    _timeScale = 1;
    _time = _unscaledTime = 0;
    _fixedStep = _fixedStepsBegun = 0;
    _frame = 0;
}

void Clock::BeginFrame(double seconds) {
    ++_frame;
    _unscaledDt = float(seconds);
    _unscaledTime += seconds;
    // A frame of 3 s at scale 0.5 adds 0.05 s of game time but 3 s of unscaled time.
    _dt = _frameDt = std::min(_unscaledDt, 0.1f) * _timeScale;
    _time += std::min(seconds, 0.1) * double(_timeScale);
}

void Clock::BeginPhysicsStep() {
    // Keeps the count from before the increment, so the third step starts at 2 * 20 = 40 ms.
    _fixedStep = _fixedStepsBegun++;
    _dt = FixedDt;
}

void Clock::EndPhysicsStep() { _dt = _frameDt; }

}   // namespace engine
