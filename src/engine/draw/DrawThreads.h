#pragma once

#include "engine/core/Callback.h"
#include "engine/core/FunctionRef.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

// The helper threads of a window's canvas: some draw parts of each frame, others paint pictures in the background.
// Only the main thread calls it.
class DrawThreads {
public:
    DrawThreads();
    ~DrawThreads();   // drops the background jobs that haven't begun

    // Calls `job` with each number below `count`, on up to four threads including this one, and returns when all are
    // done. The job must not throw.
    void Share(int count, FunctionRef<void(int)> job);

    // Urgent jobs begin before all others.
    void InBackground(Callback<void()> job, bool isUrgent);
    void WaitForBackground();

    // Calls `paint` at once and adds its time to PaintingMs.
    void PaintInFrame(FunctionRef<void()> paint);
    // How long the main thread has painted pictures and texts in the present frame. This is processor time, so that a
    // busy machine doesn't delay the last captions of a window.
    double PaintingMs = 0;

private:
    void Help();
    void TakeShares(std::unique_lock<std::mutex>& lock);
    void WorkInBackground();

    std::mutex _mutex;
    std::condition_variable _hasShares, _hasJobs, _isDone;
    bool _isEnding = false;

    const FunctionRef<void(int)>* _shared = nullptr;
    int _shareCount = 0, _nextShare = 0, _openShares = 0;

    std::deque<Callback<void()>> _urgent, _other;
    int _openJobs = 0;

    std::vector<std::thread> _threads;
};

}   // namespace engine
