#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

// The time of the frame. Only the loop advances it.
// Game time stops while the time scale is 0; unscaled time continues.
class Clock {
public:
    // Seconds of this frame: game time (0.02 inside a physics hook), and unscaled.
    static float Dt() { return _dt; }
    static float UnscaledDt() { return _unscaledDt; }
    static constexpr float FixedDt = 0.02f;

    // The same for animations and particles. After a frame of hours, since the computer slept, they go on where they
    // were instead of catching up.
    static float AnimationDt(bool isUnscaled) { return isUnscaled ? std::min(_unscaledDt, 1.f) : _dt; }

    // Seconds since the start; one value for the whole frame.
    static double Time() { return _time; }
    static double UnscaledTime() { return _unscaledTime; }

    // Start of the current physics step; between steps, of the last one.
    static int32_t FixedMs() { return _fixedStep * 20; }
    static double FixedTime() { return _fixedStep * 0.02; }

    // Real seconds since the start, with those for which the program was paused or the computer slept. It also moves
    // within a frame. In headless runs it is the unscaled time.
    static double RealTime();

    // Takes effect in the next frame, but the getter returns it immediately.
    static float TimeScale() { return _timeScale; }
    static void SetTimeScale(float scale) { _timeScale = scale < 0 ? 0 : scale; }

    // Game time of this frame in 60ths of a second, for timers that count nominal frames.
    static float Ticks60() { return 60 * _dt; }

    static int64_t FrameNumber() { return _frame; }

    // The device's clock: UTC, and the offset of its time zone.
    static int64_t DeviceNow() { return DeviceNowMs() / 1000; }
    static int64_t DeviceNowMs();
    static int32_t ZoneOffsetSeconds();
    static int32_t StandardZoneOffsetSeconds();   // without daylight saving

    // Tests set the device's clock; from then on it moves with the unscaled time.
    static void SetDeviceNow(int64_t seconds, int32_t zoneOffsetSeconds = 0);

private:
    friend class Loop;

    static void Reset(bool virtualTime);
    static void BeginFrame(double seconds);
    static void BeginPhysicsStep();
    static void EndPhysicsStep();

    static inline float _dt = 0, _unscaledDt = 0, _frameDt = 0, _timeScale = 1;
    static inline double _time = 0, _unscaledTime = 0;
    static inline int32_t _fixedStep = 0, _fixedStepsBegun = 0;
    static inline int64_t _frame = 0;
};

// A timer that fires each time the interval has passed, at most once a frame. Time beyond the interval is dropped.
class Ticker {
public:
    enum class Time { Game, Unscaled };

    explicit Ticker(float interval, Time time = Time::Game, bool startsFull = false)
        : _interval(interval), _gathered(startsFull ? interval : 0), _time(time) {}

    // Once a frame.
    bool Tick() {
        _gathered += _time == Time::Game ? Clock::Dt() : Clock::UnscaledDt();
        if (_gathered < _interval) return false;
        _gathered = 0;
        return true;
    }
    void Restart() { _gathered = 0; }

private:
    float _interval, _gathered;
    Time _time;
};

}   // namespace engine
