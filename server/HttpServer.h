#pragma once

#include "server/Request.h"

#include <functional>
#include <string>

struct MHD_Daemon;

namespace server {

struct HttpAnswer {
    int Status = 200;
    std::string Body = "";
    bool IsCutOff = false;   // announces one byte more, and closes the connection instead
};

// Listens to programs of this machine, and limits the time and memory that each of them can use. Browsers are refused.
class HttpServer {
public:
    using Handler = std::function<HttpAnswer(Request&)>;   // each call has a thread of its own

    // Port 0 is any free one. Throws when it can't be opened.
    HttpServer(int port, Handler handler);
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;

    int Port() const;

private:
    Handler _handler;
    MHD_Daemon* _daemon;
};

}   // namespace server
