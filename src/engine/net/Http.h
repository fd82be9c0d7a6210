#pragma once

#include "engine/core/Task.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

using HttpFields = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    enum class Retry { NoAnswer, AnyFailure };

    std::string method = "GET";
    std::string address;
    HttpFields headers;
    std::string body;

    double limitSeconds = 0;   // for each attempt; 0: none
    int retries = 0;           // further attempts after a failure
    double pauseSeconds = 0;   // before each of them
    Retry retriesOn = Retry::NoAnswer;
    std::function<void(int number, int status, const std::string& error)> beforeRetry;

    std::filesystem::path file;   // where the body goes, once it is whole; none: into the result
};

struct HttpResult {
    int status = 0;   // 0: no answer, or not a whole one
    std::string body;
    std::string error;   // what went wrong, in words for a log

    bool IsOk() const { return status >= 200 && status < 300; }
};

// Ends once, with the deliveries of a frame; no frame waits for it. Limits and pauses count real time, or the virtual
// time of a headless run. Certificates are checked and redirects followed. Keep the task to ask it with IsDone;
// destroying it ends the request.
Task<HttpResult> Send(HttpRequest request);

// One attempt that blocks until it is over, for the end of the program. The limit counts real time. No downloads.
HttpResult SendNow(const HttpRequest& request);

// Requests to begin with; set what else they need.
HttpRequest Get(std::string address);
HttpRequest PostText(std::string address, std::string text);
HttpRequest PostForm(std::string address, const HttpFields& fields);
// Written beside the file, which takes its place when the whole body is there.
HttpRequest Download(std::string address, std::filesystem::path file);

// For addresses and forms: all but letters, digits and -._~ as %XX.
std::string Encode(std::string_view text);
std::string EncodeFields(const HttpFields& fields);

// First address of a host, looked up on a worker thread.
Task<std::optional<std::string>> Resolve(std::string host);

// Milliseconds until a connection stands; nullopt when none came about in five seconds.
Task<std::optional<int>> Ping(std::string address);

}   // namespace engine
