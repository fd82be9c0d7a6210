#pragma once

#include <httplib.h>

#include <atomic>
#include <cstddef>

namespace server {

// httplib's server, with limits on the time and memory that a client can use. Each connection carries one request and
// has its own thread. It is closed if the request takes too long or is too large.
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
