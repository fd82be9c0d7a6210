#pragma once

#include "engine/core/Callback.h"

#include <fmt/core.h>

#include <string>
#include <string_view>
#include <utility>

namespace engine {

enum class LogLevel { Log, Warning, Error, Assert, Exception };

// Writes one line: the values joined without a separator. Any thread may call it, and it never fails its caller.
// Keys, user ids, device ids and saved data do not belong in a log.
template <class... Values>
void Log(LogLevel level, const Values&... values);

// Each level can be switched off on its own.
void SetLogLevel(LogLevel level, bool shown);
bool IsLogged(LogLevel level);

// A log function sees every line that is written while it is installed: those of all threads, on the thread that
// writes, or only those of the thread that installed it. It ends with its LogListener.
using LogFunction = Callback<void(LogLevel, std::string_view line)>;
class LogListener {
public:
    enum class Scope { AllThreads, ThisThread };

    explicit LogListener(LogFunction function, Scope scope = Scope::AllThreads);
    ~LogListener();
    LogListener(const LogListener&) = delete;
    LogListener& operator=(const LogListener&) = delete;

private:
    int _id;
};

// The ready line, without joining.
void WriteLog(LogLevel level, std::string_view line);

// The calls that led here, a line each.
std::string StackTrace();

namespace detail {
void JoinAndLog(LogLevel level, fmt::format_args values, size_t count);
}

template <class... Values>
void Log(LogLevel level, const Values&... values) {
    if (IsLogged(level)) detail::JoinAndLog(level, fmt::make_format_args(values...), sizeof...(values));
}

}   // namespace engine
