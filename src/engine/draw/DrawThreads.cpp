/*
 * Splits the drawing of a frame between the calling thread and helpers, and runs painting jobs on
 * separate background threads. One mutex guards the shares, both queues and the counters, and is
 * released while a job runs. The caller of Share takes numbers alongside the helpers, then sleeps
 * until the last one is finished.
 */
#include "engine/draw/DrawThreads.h"

#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/draw/text/Font.h"

#include <algorithm>
#include <ctime>
#include <utility>

#ifdef __linux__
#include <sys/resource.h>
#endif

namespace engine {

namespace {

// Counts just the time of the calling thread, so both readings of a measurement must come from the
// same thread.
double ProcessorMs() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Lets the frame go first where threads share a core.
void StepBack() {
#ifdef __linux__
    setpriority(PRIO_PROCESS, 0, 10);   // there, a priority belongs to the thread
#endif
}

}   // namespace

DrawThreads::DrawThreads() {
    FindFont();   // creates the default font of the run, which only the main thread may do
    const int cores = static_cast<int>(std::thread::hardware_concurrency());
    // The calling thread is the fourth: 8 cores give 3 helpers and 3 background threads, while 1
    // core, or 0 for an unknown number, gives no helper and 1 background thread.
    for (int i = 1; i < std::min(cores, 4); ++i) _threads.emplace_back([this] { Help(); });
    for (int i = 0; i < std::clamp(cores / 2, 1, 3); ++i) _threads.emplace_back([this] { WorkInBackground(); });
}

DrawThreads::~DrawThreads() {
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _hasShares.notify_all();
    _hasJobs.notify_all();
    for (std::thread& thread : _threads) thread.join();
}

void DrawThreads::Share(int count, FunctionRef<void(int)> job) {
    std::unique_lock lock(_mutex);
    _shared = &job;
    _shareCount = _openShares = count;
    _nextShare = 0;
    _hasShares.notify_all();
    TakeShares(lock);
    // _shared points at this call's parameter, so returning before the last share is finished
    // would leave helpers with a dead job. A count of 0 passes straight through.
    _isDone.wait(lock, [this] { return _openShares == 0; });
}

void DrawThreads::InBackground(Callback<void()> job, bool isUrgent) {
    const std::lock_guard lock(_mutex);
    (isUrgent ? _urgent : _other).push_back(std::move(job));
    ++_openJobs;
    _hasJobs.notify_one();
}

void DrawThreads::WaitForBackground() {
    std::unique_lock lock(_mutex);
    _isDone.wait(lock, [this] { return _openJobs == 0; });
}

void DrawThreads::PaintInFrame(FunctionRef<void()> paint) {
    const double start = ProcessorMs();
    paint();
    PaintingMs += ProcessorMs() - start;
}

void DrawThreads::Help() {
    std::unique_lock lock(_mutex);
    while (!_isEnding) {
        TakeShares(lock);
        _hasShares.wait(lock, [this] { return _isEnding || _nextShare < _shareCount; });
    }
}

void DrawThreads::TakeShares(std::unique_lock<std::mutex>& lock) {
    while (_nextShare < _shareCount) {
        const int share = _nextShare++;
        const FunctionRef<void(int)>& job = *_shared;
        lock.unlock();
        job(share);
        lock.lock();
        if (--_openShares == 0) _isDone.notify_one();
    }
}

void DrawThreads::WorkInBackground() {
    StepBack();
    std::unique_lock lock(_mutex);
    while (true) {
        _hasJobs.wait(lock, [this] { return _isEnding || !_urgent.empty() || !_other.empty(); });
        if (_isEnding) return;
        auto& jobs = _urgent.empty() ? _other : _urgent;
        Callback<void()> job = std::move(jobs.front());
        jobs.pop_front();
        lock.unlock();
        // The temporary dies with this statement, so what the job holds is released while unlocked
        // and before WaitForBackground can see the count fall.
        CallGuarded("painting a picture", std::exchange(job, nullptr));
        lock.lock();
        if (--_openJobs == 0) _isDone.notify_one();
    }
}

}   // namespace engine
