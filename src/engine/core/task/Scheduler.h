#pragma once

#include "engine/core/PerRun.h"
#include "engine/core/task/Wait.h"

#include <limits>
#include <vector>

namespace engine::detail {

// Holds the waits that end by time, frame count or condition, in the order in which they began.
class Scheduler {
public:
    ~Scheduler();

    void Add(ScheduledWait& wait);
    void Remove(ScheduledWait& wait);

    // Once a frame: ends what is due.
    void Run();

private:
    struct Entry {
        double due;
        ScheduledWait* wait;   // null: a hole that is closed later
        WaitClock clock;
        bool asks;
    };
    static constexpr double never = std::numeric_limits<double>::infinity();

    void Compact();

    std::vector<Entry> _entries;
    size_t _holes = 0;
    double _earliest[3] = {never, never, never};   // by clock: nothing is due before
};

extern PerRun<Scheduler> scheduler;

// Drops the time gathered toward the next physics step. A new scene does this, so that its steps fall into the same
// frames whatever was played before it.
void RestartPhysicsClock();

}   // namespace engine::detail
