#pragma once

#include <string>
#include <utility>
#include <variant>

namespace engine {

// Why something outside the program went wrong, in words for a log. They hold no key and no user id.
struct Failure {
    std::string text;
};

struct Done {};

// The result of a call to the outside world: a value, or the reason for the failure.
//
//     Result<std::string> text = ReadFile(path);
//     if (!text) return Log(LogLevel::Warning, text.Error());
//     Use(*text);
template <class T = Done>
class [[nodiscard]] Result {
public:
    Result() = default;   // success with an empty value
    Result(T value) : _state(std::move(value)) {}
    Result(Failure failure) : _state(std::move(failure)) {}

    explicit operator bool() const { return std::holds_alternative<T>(_state); }

    T& operator*() & { return std::get<T>(_state); }
    const T& operator*() const& { return std::get<T>(_state); }
    T operator*() && { return std::get<T>(std::move(_state)); }   // by value: for (int key : *database.Keys(table))
    T* operator->() { return &std::get<T>(_state); }
    const T* operator->() const { return &std::get<T>(_state); }

    // Only after a failure.
    const std::string& Error() const { return std::get<Failure>(_state).text; }

private:
    std::variant<T, Failure> _state;
};

}   // namespace engine
