/*
 * Serves prepared bytes over a loopback socket from its own thread. Serve takes one connection at
 * a time, reads the request, stores it and sends the current answer; Answer and Received share
 * these strings with it under the mutex. The destructor waits for the thread before it closes the
 * listener.
 */
#include "support/HttpPeer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <string_view>
#include <vector>

namespace {

// A request is whole when the blank line and the announced body are there: with the blank line at
// 60 and a length of 5, that takes 60 + 4 + 5 = 69 bytes. A length found after the head, or none,
// counts as 0.
bool IsWhole(const std::string& request) {
    constexpr std::string_view lengthField = "Content-Length: ";
    const size_t end = request.find("\r\n\r\n"), length = request.find(lengthField);
    if (end == request.npos) return false;
    const size_t body = length < end ? std::stoul(request.substr(length + lengthField.size())) : 0;
    return request.size() >= end + 4 + body;
}

std::string ReadRequest(int connection) {
    constexpr int patienceMs = 2000;   // for a client that says nothing
    std::string request;
    char buffer[4096];
    // The patience starts anew with each piece that arrives. When it runs out, what has come so
    // far is returned.
    for (pollfd waiting{connection, POLLIN, 0}; !IsWhole(request) && poll(&waiting, 1, patienceMs) > 0;) {
        const ssize_t count = read(connection, buffer, sizeof buffer);
        if (count <= 0) break;
        request.append(buffer, size_t(count));
    }
    return request;
}

}   // namespace

HttpPeer::HttpPeer() {
    _listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // The port is still 0 here, so the system picks a free one, which getsockname then tells.
    bind(_listener, reinterpret_cast<sockaddr*>(&address), sizeof address);
    listen(_listener, 8);
    socklen_t size = sizeof address;
    getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
    _port = ntohs(address.sin_port);
    _thread = std::thread([this] { Serve(); });
}

HttpPeer::~HttpPeer() {
    _isEnding = true;
    _thread.join();
    close(_listener);
}

void HttpPeer::Answer(std::string bytes, bool closes) {
    std::lock_guard lock(_mutex);
    _answer = std::move(bytes);
    _closes = closes;
}

std::string HttpPeer::Address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(_port) + path;
}

std::string HttpPeer::Received() const {
    std::lock_guard lock(_mutex);
    return _received;
}

void HttpPeer::Serve() {
    std::vector<int> open;
    while (!_isEnding) {
        pollfd waiting{_listener, POLLIN, 0};
        // The short timeout lets the loop notice _isEnding when nobody connects.
        if (poll(&waiting, 1, 10) <= 0) continue;
        const int connection = accept(_listener, nullptr, nullptr);
        std::string request = ReadRequest(connection);
        std::lock_guard lock(_mutex);
        _received = std::move(request);
        // MSG_NOSIGNAL turns a client that has hung up into an error instead of a signal that
        // would end the process.
        if (send(connection, _answer.data(), _answer.size(), MSG_NOSIGNAL) < 0 || _closes)
            close(connection);
        else
            open.push_back(connection);
    }
    for (const int connection : open) close(connection);
}
