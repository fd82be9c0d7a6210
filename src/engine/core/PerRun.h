#pragma once

#include "engine/core/Callback.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <type_traits>

namespace engine {

namespace detail {
inline uint32_t currentRun = 1;
void AtRunEnd(Callback<void()> destroy);
}   // namespace detail

// Ends the run: what it shared is destroyed, the youngest first. Tests play many runs in one process.
void EndRun();

// An object that a whole run shares: created on first use, destroyed when the run ends. Declare it static.
template <class T>
class PerRun {
public:
    constexpr PerRun() = default;
    explicit constexpr PerRun(std::unique_ptr<T> (*make)()) : _make(make) {}

    T& Get() {
        if (_run != detail::currentRun) Make();
        return *_object;
    }
    T& operator*() { return Get(); }
    T* operator->() { return &Get(); }

    // Returns null before the first use in this run.
    T* Existing() const { return _run == detail::currentRun ? _object : nullptr; }

private:
    void Make() {
        T* made = nullptr;
        if constexpr (std::is_default_constructible_v<T>) made = _make ? nullptr : new T();
        if (_make) made = _make().release();
        _object = made;
        _run = detail::currentRun;
        detail::AtRunEnd([this] {
            T* object = _object;
            delete object;
            _object = nullptr;
            _run = 0;
        });
    }

    std::unique_ptr<T> (*_make)() = nullptr;
    T* _object = nullptr;
    uint32_t _run = 0;
};

// A class-wide value that is worked out at its first use in a run.
template <class T>
class Lazy {
public:
    explicit constexpr Lazy(T (*compute)()) : _compute(compute) {}

    const T& operator*() {
        if (!*_value) *_value = _compute();
        return **_value;
    }
    const T* operator->() { return &**this; }

private:
    T (*_compute)();
    PerRun<std::optional<T>> _value;
};

}   // namespace engine
