#include "server/HttpServer.h"

#include <poll.h>

#include <array>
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
constexpr auto longestTransfer = 5s;       // for the whole request, and again for the whole answer
constexpr size_t longestHead = 64 << 10;   // a request of up to this size is always accepted
constexpr size_t mostBodyBytes = 4 * HttpServer::LongestBody;

// Starts another thread whenever all are busy, so that slow clients don't hold up the others.
class GrowingPool final : public httplib::TaskQueue {
public:
    void enqueue(std::function<void()> job) override {
        const std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
        if (_jobs.size() > _idle && _threads.size() < mostThreads) _threads.emplace_back([this] { Work(); });
        _changed.notify_one();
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

class HttpServer::Connection final : public httplib::Stream {
public:
    Connection(HttpServer& server, socket_t socket) : _server(server), _socket(socket) {}
    ~Connection() override {
        _server._bodyBytes -= _counted;
        // Closing with unread bytes resets the connection, and the client would not learn why it was refused.
        ::shutdown(_socket, SHUT_WR);
        while (Receive() > 0) {
        }
        close(_socket);
    }

    void AllowBody() { _limit = LongestBody + 2 * longestHead; }   // with room for the sizes of chunks

    ssize_t read(char* bytes, size_t size) override {
        if (_unread.empty()) {
            const ssize_t received = Receive();
            if (received <= 0) return received;
            if (!Count(size_t(received))) return -1;
            _unread = {_buffer.data(), size_t(received)};
        }
        const size_t copied = _unread.copy(bytes, size);
        _unread.remove_prefix(copied);
        return ssize_t(copied);
    }

    ssize_t write(const char* bytes, size_t size) override {
        if (!std::exchange(_isAnswering, true)) _deadline = Clock::now() + longestTransfer;
        for (size_t done = 0; done < size;) {
            const ssize_t sent = WaitFor(POLLOUT) ? send(_socket, bytes + done, size - done, flags) : -1;
            if (sent <= 0) return -1;
            done += size_t(sent);
        }
        return ssize_t(size);
    }

    bool is_readable() const override { return !_unread.empty() || WaitFor(POLLIN); }
    bool is_writable() const override { return true; }   // write waits
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return _socket; }

private:
    static constexpr int flags = MSG_DONTWAIT | MSG_NOSIGNAL;

    // Returns false at the deadline, and when the server stops.
    bool WaitFor(short event) const {
        constexpr int sliceMs = 20;
        pollfd wanted{_socket, event, 0};
        while (Clock::now() < _deadline) {
            if (poll(&wanted, 1, sliceMs) > 0) return true;
            if (_server.svr_sock_ == INVALID_SOCKET) break;
        }
        return false;
    }

    ssize_t Receive() { return WaitFor(POLLIN) ? recv(_socket, _buffer.data(), _buffer.size(), flags) : -1; }

    // Returns false if this request, or all of them together, have become too large.
    bool Count(size_t bytes) {
        _received += bytes;
        if (_received <= longestHead) return true;
        _counted += bytes;
        return (_server._bodyBytes += bytes) <= mostBodyBytes && _received <= _limit;
    }

    HttpServer& _server;
    socket_t _socket;
    Clock::time_point _deadline = Clock::now() + longestTransfer;
    std::array<char, 16 << 10> _buffer;
    std::string_view _unread;
    size_t _received = 0, _counted = 0, _limit = longestHead;
    bool _isAnswering = false;
};

HttpServer::HttpServer() {
    new_task_queue = [] { return new GrowingPool; };
    set_payload_max_length(LongestBody);
}

bool HttpServer::process_and_close_socket(socket_t socket) {
    Connection connection(*this, socket);
    bool isClosed = false;
    return process_request(connection, true, isClosed, [&](httplib::Request& request) {
        request.ranges.clear();   // each range would be another copy of the answer
        connection.AllowBody();
    });
}

}   // namespace server
