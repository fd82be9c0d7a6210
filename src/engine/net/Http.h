#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"

#include <filesystem>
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

    double limitSeconds = 0;   // for each attempt; 0: no limit
    int retries = 0;           // further attempts after a failure
    double pauseSeconds = 0;   // before each of them
    Retry retriesOn = Retry::NoAnswer;
    Callback<void(int number, int status, const std::string& error)> beforeRetry;

    std::filesystem::path file;   // the file that receives the complete body; empty: the body goes into the result
};

struct HttpResult {
    int status = 0;   // 0: no answer, or not a whole one
    std::string body;
    std::string error;   // what went wrong, in words for a log

    bool IsOk() const { return status >= 200 && status < 300; }
};

// Completes once, in a frame's delivery step, and never blocks a frame. Limits and pauses count real time, or the
// virtual time of a headless run. Certificates are checked and redirects followed. Keep the task to poll it with
// IsDone; destroying it ends the request.
Task<HttpResult> Send(HttpRequest request);

// One attempt that blocks until it is over, for the end of the program. The limit counts real time. No downloads.
HttpResult SendNow(const HttpRequest& request);

// These make a request; set its other fields as needed.
HttpRequest Get(std::string address);
HttpRequest PostText(std::string address, std::string text);
HttpRequest PostForm(std::string address, const HttpFields& fields);
// Downloads to a temporary file, which replaces the target once the body is complete.
HttpRequest Download(std::string address, std::filesystem::path file);

// For addresses and forms: all but letters, digits and -._~ as %XX.
std::string Encode(std::string_view text);
std::string EncodeFields(const HttpFields& fields);

// First address of a host, looked up on a worker thread.
Task<std::optional<std::string>> Resolve(std::string host);

// Returns the milliseconds needed to connect, or nullopt if that fails within five seconds.
Task<std::optional<int>> Ping(std::string address);

}   // namespace engine
