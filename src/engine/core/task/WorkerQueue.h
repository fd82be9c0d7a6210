#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Post.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

// Threads that do jobs in the order in which they were added. They end when the queue is destroyed, after the last job.
// Any thread may add jobs; a job hands its result to the main thread with Post.
class WorkerQueue {
public:
    using Job = Callback<void()>;

    explicit WorkerQueue(int threads = 1);
    ~WorkerQueue();
    WorkerQueue(const WorkerQueue&) = delete;
    WorkerQueue& operator=(const WorkerQueue&) = delete;

    void Add(Job job);

    // Until every job added so far is done. Not from within a job.
    void Wait();

private:
    struct Entry {
        Job job;
        OutsideWork outside;   // until the job has posted its result
    };

    void Run();

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Entry> _jobs;   // that have not begun
    int _running = 0;
    bool _isEnding = false;
    std::vector<std::thread> _threads;   // last: they use all of the above
};

}   // namespace engine
