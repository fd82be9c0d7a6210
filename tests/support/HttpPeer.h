#pragma once

#include <atomic>
#include <mutex>
#include <string>
#include <thread>

// A peer on the loopback address that answers each connection with the same bytes, whatever it is asked.
class HttpPeer {
public:
    HttpPeer();
    ~HttpPeer();
    HttpPeer(const HttpPeer&) = delete;
    HttpPeer& operator=(const HttpPeer&) = delete;

    // What it writes from now on. One that doesn't close leaves the connection open and says nothing more.
    void Answer(std::string bytes, bool closes);

    std::string Address(const std::string& path) const;

    // The last request, head and body.
    std::string Received() const;

private:
    void Serve();

    int _listener = -1;
    int _port = 0;
    std::atomic<bool> _isEnding = false;
    mutable std::mutex _mutex;
    std::string _answer, _received;
    bool _closes = true;
    std::thread _thread;
};
