#pragma once

#include <httplib.h>

#include <atomic>
#include <cstddef>
#include <optional>
#include <string>

namespace server {

// httplib's server, with limits on the time and memory that a client can use. Each connection carries one request and
// has its own thread.
class HttpServer final : public httplib::Server {
public:
    static constexpr size_t LongestBody = 16 << 20;

    HttpServer();

    // Returns nothing if the body is too large or takes too long. The response says so then.
    std::optional<std::string> ReadBody(const httplib::ContentReader& read, httplib::Response& response);

private:
    std::atomic<size_t> _bodyBytes = 0;   // of all requests that are being read
};

}   // namespace server
