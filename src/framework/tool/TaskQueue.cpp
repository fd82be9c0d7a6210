#include "framework/tool/TaskQueue.h"

#include "engine/core/Errors.h"
#include "engine/core/task/Worker.h"

#include <stdexcept>
#include <utility>

namespace game {

std::optional<std::stop_source> TaskQueue::Queue(Job job) {
    if (_waiting.size() >= _maxQueueLength) return std::nullopt;
    _waiting.push_back({std::move(job), {}});
    return _waiting.back().Stop;
}

engine::Task<> TaskQueue::Process() {
    if (_maxParallelizationCount == 0 && !_waiting.empty()) throw std::logic_error("this queue may run no job");
    while (!_waiting.empty() || !_running.empty()) {
        while (!_waiting.empty() && _running.size() < _maxParallelizationCount) {
            Entry next = std::move(_waiting.front());
            _waiting.pop_front();
            if (!next.Stop.stop_requested()) Spawn(_life, Run(std::move(next)));
        }
        co_await engine::NextFrame();
    }
}

void TaskQueue::ProcessBackground(ErrorCallback onError) { Spawn(_life, ProcessAndReport(std::move(onError))); }

engine::Task<> TaskQueue::ProcessAndReport(ErrorCallback onError) {
    try {
        co_await Process();
    } catch (const std::exception& error) {
        if (!onError) throw;
        onError(error);
    }
}

engine::Task<> TaskQueue::Run(Entry entry) {
    _running.push_back(entry.Stop);
    const auto work = [job = std::move(entry.Do), token = entry.Stop.get_token()] {
        engine::CallGuarded("a queued job", [&] { job(token); });
    };
    co_await engine::Worker(work);
    std::erase(_running, entry.Stop);
}

void TaskQueue::Cancel() {
    for (std::stop_source& job : DropWaiting()) job.request_stop();
}

void TaskQueue::Cancel(double delayMs) { Spawn(_life, StopLater(DropWaiting(), delayMs)); }

std::vector<std::stop_source> TaskQueue::DropWaiting() {
    std::vector<std::stop_source> jobs = _running;
    for (const Entry& entry : std::exchange(_waiting, {})) jobs.push_back(entry.Stop);
    return jobs;
}

engine::Task<> TaskQueue::StopLater(std::vector<std::stop_source> jobs, double delayMs) {
    co_await engine::DelayReal(delayMs);
    for (std::stop_source& job : jobs) job.request_stop();
}

}   // namespace game
