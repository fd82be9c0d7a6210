#pragma once

#include <httplib.h>

#include <atomic>
#include <cstddef>

namespace server {

// The library's server with limits on what a client can cost. A connection carries one request, has a thread of its
// own, and is closed when the request takes too long or is too large, however it is sent.
class HttpServer final : public httplib::Server {
public:
    static constexpr size_t LongestBody = 16 << 20;

    HttpServer();

private:
    class Connection;

    bool process_and_close_socket(socket_t socket) override;

    std::atomic<size_t> _bodyBytes = 0;   // of all large requests in progress
};

}   // namespace server
