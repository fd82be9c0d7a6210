#pragma once

#include <concepts>
#include <functional>
#include <type_traits>
#include <utility>

namespace engine {

template <class T>
class Task;

// A std::function without a result that refuses functions which return a Task. The task would be dropped, and so end at
// its first wait.
template <class Signature>
class Callback;

namespace detail {

template <class T>
constexpr bool IsTask = false;
template <class T>
constexpr bool IsTask<Task<T>> = true;

template <class T>
constexpr bool IsCallback = false;
template <class Signature>
constexpr bool IsCallback<Callback<Signature>> = true;

}   // namespace detail

template <class... Parameters>
class Callback<void(Parameters...)> : public std::function<void(Parameters...)> {
    using Base = std::function<void(Parameters...)>;

public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class F>
    requires(!detail::IsCallback<std::remove_cvref_t<F>> && std::constructible_from<Base, F>) Callback(F&& called)
        : Base(std::forward<F>(called)) {
        static_assert(!detail::IsTask<std::invoke_result_t<std::remove_cvref_t<F>&, Parameters...>>,
                      "this callback returns a Task that nobody keeps: Spawn it inside the callback");
    }
};

}   // namespace engine
