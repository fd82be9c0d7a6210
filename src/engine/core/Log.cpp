/*
 * Joins values into a line, writes it to stderr and hands it to the installed log functions. Log
 * calls JoinAndLog, which builds a format pattern and passes the text to WriteLog; that adds the
 * level's name and, from Error upwards, a stack trace. The listeners are shared by all threads
 * under one mutex, while the level switches are atomics that are read without it.
 */
#include "engine/core/Log.h"

#include <execinfo.h>

#include <array>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <thread>
#include <type_traits>
#include <vector>

namespace engine {
namespace {

struct Listener {
    int id;
    std::thread::id thread;   // default: captures all threads
    std::shared_ptr<LogFunction> function;
};

struct Listeners {
    std::mutex mutex;
    std::vector<Listener> list;
    int lastId = 0;
};

// Never destroyed, because lines may still be written while the process exits.
Listeners& AllListeners() {
    static Listeners* listeners = new Listeners;
    return *listeners;
}

// Stores "off" rather than "on", so that the zeroed array shows every level from the start. Like
// levelNames, it is indexed by LogLevel and must grow with it.
std::array<std::atomic<bool>, 5> switchedOff{};

constexpr std::array<const char*, 5> levelNames{"", "warning: ", "error: ", "assert: ", "exception: "};

// Copies the pointers under the lock, so that WriteLog can call the functions without holding it.
// A log function may therefore log or add a listener without a deadlock, and it stays alive during
// its call even if its LogListener ends meanwhile.
std::vector<std::shared_ptr<LogFunction>> FunctionsFor(std::thread::id thread) {
    Listeners& all = AllListeners();
    std::lock_guard lock(all.mutex);
    std::vector<std::shared_ptr<LogFunction>> functions;
    for (const Listener& listener : all.list)
        if (listener.thread == std::thread::id{} || listener.thread == thread) functions.push_back(listener.function);
    return functions;
}

bool IsNullString(const fmt::format_args::format_arg& value) {
    const auto isNull = [](const auto& each) {
        if constexpr (std::is_same_v<decltype(each), const char* const&>) return !each;
        return false;
    };
    return fmt::visit_format_arg(isNull, value);
}

}   // namespace

void SetLogLevel(LogLevel level, bool shown) { switchedOff[size_t(level)] = !shown; }
bool IsLogged(LogLevel level) { return !switchedOff[size_t(level)]; }

std::string StackTrace() {
    std::array<void*, 24> frames;
    const int count = backtrace(frames.data(), int(frames.size()));
    // backtrace_symbols allocates a single block for all names, so one free is enough. If it
    // returns null, the trace stays empty.
    std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(frames.data(), count), &std::free);
    std::string trace;
    // Starts at 2 to leave out the innermost frames, normally this function and its caller.
    for (int i = 2; names && i < count; ++i) trace.append("\n    ").append(names.get()[i]);
    return trace;
}

void WriteLog(LogLevel level, std::string_view line) {
    if (!IsLogged(level)) return;
    try {
        std::string text = levelNames[size_t(level)];
        text.append(line);
        if (level >= LogLevel::Error) text += StackTrace();
        text += '\n';
        std::fwrite(text.data(), 1, text.size(), stderr);
        for (const auto& function : FunctionsFor(std::this_thread::get_id())) (*function)(level, line);
    } catch (...) {
        // Goes straight to stderr, since logging again could call the failing function again. The
        // functions after it miss this line.
        std::fputs("error: a log function failed\n", stderr);
    }
}

void detail::JoinAndLog(LogLevel level, fmt::format_args values, size_t count) {
    try {
        std::string pattern;
        // Each value gets its index as a placeholder: of three values with the second null, the
        // pattern is {0}{2}.
        for (int i = 0; i < int(count); ++i)
            if (!IsNullString(values.get(i))) pattern += fmt::format("{{{}}}", i);   // one would fail the whole line
        WriteLog(level, fmt::vformat(pattern, values));
    } catch (...) {
        WriteLog(LogLevel::Error, "a log line could not be written");
    }
}

LogListener::LogListener(LogFunction function, Scope scope) {
    Listeners& all = AllListeners();
    std::lock_guard lock(all.mutex);
    _id = ++all.lastId;
    const auto thread = scope == Scope::ThisThread ? std::this_thread::get_id() : std::thread::id{};
    all.list.push_back({_id, thread, std::make_shared<LogFunction>(std::move(function))});
}

LogListener::~LogListener() {
    Listeners& all = AllListeners();
    std::lock_guard lock(all.mutex);
    std::erase_if(all.list, [&](const Listener& listener) { return listener.id == _id; });
}

}   // namespace engine
