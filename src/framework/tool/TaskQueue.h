#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"

#include <deque>
#include <exception>
#include <optional>
#include <stop_token>
#include <vector>

namespace game {

// Runs jobs on worker threads, only so many at once, while only so many may wait. Everything but the jobs themselves
// belongs to the main thread. Nothing in the game uses it yet.
//
//     TaskQueue queue(2, 100);
//     for (const auto& file : files) queue.Queue([file](std::stop_token) { Pack(file); });
//     co_await queue.Process();
class TaskQueue {
public:
    // Looks at its token from time to time when it takes long.
    using Job = engine::Callback<void(std::stop_token)>;

    TaskQueue(size_t maxParallelizationCount, size_t maxQueueLength)
        : _maxParallelizationCount(maxParallelizationCount), _maxQueueLength(maxQueueLength) {}
    ~TaskQueue() { Cancel(); }

    // Returns what stops this job; nullopt when too many are waiting: it is not done then.
    std::optional<std::stop_source> Queue(Job job);

    // Completes when no job is left, including those added meanwhile. A job's exception is logged.
    engine::Task<> Process();

    // Drops the waiting jobs and cancels the running ones.
    void Cancel();
    // Drops the waiting jobs now, but gives the running ones this much real time. Jobs queued later are not affected.
    void Cancel(double delayMs);

    // Starts Process without waiting for it. `onError` gets a failure of Process itself, not those of the jobs.
    using ErrorCallback = engine::Callback<void(const std::exception&)>;
    void ProcessBackground(ErrorCallback onError);

    size_t GetQueueCount() const { return _waiting.size(); }
    size_t GetRunningCount() const { return _running.size(); }

private:
    struct Entry {
        Job Do;
        std::stop_source Stop;
    };

    engine::Task<> Run(Entry entry);
    engine::Task<> ProcessAndReport(ErrorCallback onError);
    std::vector<std::stop_source> DropWaiting();   // returns the sources of the running and the dropped jobs
    static engine::Task<> StopLater(std::vector<std::stop_source> jobs, double delayMs);

    const size_t _maxParallelizationCount, _maxQueueLength;
    std::deque<Entry> _waiting;
    std::vector<std::stop_source> _running;
    engine::Life _life;
};

}   // namespace game
