/*
 * Runs queued jobs on a fixed set of threads. One mutex guards the list, the running count and the
 * ending flag, and is released while a job runs. One condition variable wakes both idle threads
 * and callers of Wait.
 */
#include "engine/core/task/WorkerQueue.h"

#include "engine/core/Log.h"

#include <exception>

namespace engine {
namespace {

// An exception that left a thread's function would end the program, so it stops here.
void RunJob(const WorkerQueue::Job& job) {
    try {
        job();
    } catch (const std::exception& error) {
        Log(LogLevel::Exception, "a worker job failed: ", error.what());
    } catch (...) {
        Log(LogLevel::Exception, "a worker job failed");
    }
}

}   // namespace

WorkerQueue::WorkerQueue(int threads) {
    for (int i = 0; i < threads; ++i) _threads.emplace_back([this] { Run(); });
}

WorkerQueue::~WorkerQueue() {
    {
        std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _changed.notify_all();
    for (std::thread& thread : _threads) thread.join();
}

void WorkerQueue::Add(Job job) {
    {
        std::lock_guard lock(_mutex);
        _jobs.push_back({std::move(job), {}});
    }
    _changed.notify_all();
}

void WorkerQueue::Wait() {
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _jobs.empty() && _running == 0; });
}

void WorkerQueue::Run() {
    std::unique_lock lock(_mutex);
    while (true) {
        _changed.wait(lock, [this] { return _isEnding || !_jobs.empty(); });
        // Empty here means that the queue is ending. Jobs still listed at that time are done
        // first.
        if (_jobs.empty()) return;

        Entry next = std::move(_jobs.front());
        _jobs.pop_front();
        ++_running;
        lock.unlock();
        RunJob(next.job);
        next.job = {};   // destroy its captures before reporting completion
        lock.lock();
        --_running;
        _changed.notify_all();
    }
}

}   // namespace engine
