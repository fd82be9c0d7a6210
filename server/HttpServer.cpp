#include "server/HttpServer.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

namespace server {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr size_t mostThreads = 256;
constexpr auto longestWait = 5s;   // for a whole body, and for each other step
constexpr size_t mostBodyBytes = 4 * HttpServer::LongestBody;

// Starts another thread whenever all are busy, so that slow clients don't hold up the others.
class GrowingPool final : public httplib::TaskQueue {
public:
    // Newer versions of the library want to know whether the job was taken.
    using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue(nullptr));

    Taken enqueue(std::function<void()> job) override {
        const std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
        if (_jobs.size() > _idle && _threads.size() < mostThreads) _threads.emplace_back([this] { Work(); });
        _changed.notify_one();
        return Taken(true);
    }

    void shutdown() override {
        {
            const std::lock_guard lock(_mutex);
            _isEnding = true;
        }
        _changed.notify_all();
        for (std::thread& thread : _threads) thread.join();
    }

private:
    void Work() {
        std::unique_lock lock(_mutex);
        while (true) {
            ++_idle;
            _changed.wait(lock, [this] { return _isEnding || !_jobs.empty(); });
            --_idle;
            if (_jobs.empty()) return;
            const std::function<void()> job = std::move(_jobs.front());
            _jobs.pop_front();
            lock.unlock();
            job();
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<std::function<void()>> _jobs;
    std::vector<std::thread> _threads;
    size_t _idle = 0;
    bool _isEnding = false;
};

}   // namespace

HttpServer::HttpServer() {
    new_task_queue = [] { return new GrowingPool; };
    set_keep_alive_max_count(1);
    set_read_timeout(longestWait);
    set_write_timeout(longestWait);
    set_payload_max_length(LongestBody);
}

std::optional<std::string> HttpServer::ReadBody(const httplib::ContentReader& read, httplib::Response& response) {
    std::string body;
    const auto deadline = Clock::now() + longestWait;
    bool isTooLarge = false, isLate = false;
    const bool isRead = read([&](const char* data, size_t size) {
        isTooLarge = body.size() + size > LongestBody || _bodyBytes + size > mostBodyBytes;
        isLate = Clock::now() > deadline;
        if (isTooLarge || isLate) return false;
        body.append(data, size);
        _bodyBytes += size;
        return true;
    });
    _bodyBytes -= body.size();
    if (isTooLarge) response.status = 413;
    if (isLate) response.status = 408;
    return isRead ? std::optional(std::move(body)) : std::nullopt;
}

}   // namespace server
