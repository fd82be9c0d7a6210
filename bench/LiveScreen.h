#pragma once

#include "engine/app/Screen.h"
#include "engine/core/task/Loop.h"
#include "engine/draw/Canvas.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>
#include <utility>
#include <vector>

namespace bench {

// In milliseconds.
struct FrameCost {
    double Clock = 0;
    double Processor = 0;    // of all threads
    double MainThread = 0;   // its processor time, which other programs don't lengthen
};
using FrameCosts = std::vector<FrameCost>;

inline double Median(FrameCosts costs, double FrameCost::*kind) {
    std::ranges::sort(costs, {}, kind);
    return costs[costs.size() / 2].*kind;
}
inline double Longest(const FrameCosts& costs, double FrameCost::*kind) {
    return std::ranges::max(costs, {}, kind).*kind;
}

// Makes a headless run behave like one in a window: every frame is drawn, and then waits out its 60th of a second while
// the background threads go on painting. What happens between two frames counts towards the second.
class LiveScreen {
public:
    LiveScreen() : _canvas(engine::Screen::Width(), engine::Screen::Height()) {
        _canvas.UseThreads();
        _begins = engine::Loop::At(engine::Step::Events).Add(-100, [this] { BeginFrame(); });
        _draws = engine::Loop::At(engine::Step::Draw).Add([this] {
            _canvas.Begin(engine::Black);
            engine::Screen::Paint(_canvas);
            _canvas.Finish();
        });
        _ends = engine::Loop::At(engine::Step::End).Add([this] { EndFrame(); });
    }

    const engine::Canvas& Canvas() const { return _canvas; }
    FrameCosts TakeCosts() { return std::exchange(_costs, {}); }   // of the frames since the last call

    static FrameCost Now() {
        const auto read = [](clockid_t clock) {
            timespec time{};
            clock_gettime(clock, &time);
            return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
        };
        return {read(CLOCK_MONOTONIC), read(CLOCK_PROCESS_CPUTIME_ID), read(CLOCK_THREAD_CPUTIME_ID)};
    }

private:
    // Between frames, only work counts: the run itself may wait there for the server or the disk.
    void BeginFrame() {
        const FrameCost now = Now();
        _start.Clock = now.Clock - (now.MainThread - _start.MainThread);
    }

    void EndFrame() {
        const FrameCost end = Now();
        _costs.push_back(
            {end.Clock - _start.Clock, end.Processor - _start.Processor, end.MainThread - _start.MainThread});
        std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(1000.0 / 60 - _costs.back().Clock));
        _start = Now();
    }

    engine::Canvas _canvas;
    FrameCost _start = Now();
    FrameCosts _costs;
    engine::Subscription _begins, _draws, _ends;
};

}   // namespace bench
