#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Counted.h"
#include "engine/core/Recycling.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Wait.h"

#include <coroutine>
#include <cstdint>
#include <exception>
#include <optional>
#include <span>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

namespace engine {

namespace detail {

// The part of a task's promise that doesn't depend on its result type. Coroutine frames are recycled, so that starting
// a task doesn't allocate once the game has warmed up.
class PromiseBase : public Link,   // to its owner once no Task holds it
                    public Recycled,
                    public Counted<PromiseBase> {
public:
    PromiseBase();
    ~PromiseBase();

    std::suspend_never initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void unhandled_exception() noexcept { _error = std::current_exception(); }

    bool IsDone() const { return _frame.done(); }
    void Rethrow() {
        _isErrorSeen = true;
        if (_error) std::rethrow_exception(_error);
    }

    void Resume();
    // Destroys the coroutine frame and every task it is awaiting. A running task ends at its next wait.
    void Destroy();
    // From now on each of its waits throws Cancelled, the current one inside this call.
    void Cancel();
    // Hands the task to an owner. It is destroyed when it ends, and its exceptions are logged.
    void Leave(LinkedList<PromiseBase>& owner);

    uint64_t StartedAt() const { return _startedAt; }

protected:
    std::coroutine_handle<> _frame;

private:
    friend class Wait;
    template <class T, size_t N>
    friend class TaskWait;

    bool IsRunning() const;
    static void DestroyDoomed();

    Wait* _wait = nullptr;   // the current wait; null while it runs
    LinkedList<Wait> _waiters;
    std::exception_ptr _error;
    uint64_t _startedAt;
    bool* _isGone = nullptr;
    bool _isCancelled = false;
    bool _isOwned = false;
    bool _isErrorSeen = false;
};

template <class T>
class Promise;
template <class T, size_t N>
class TaskWait;

}   // namespace detail

// A coroutine. It starts when it is called and runs to its first wait; co_await returns its result or throws its error.
// Destroying the Task ends the coroutine where it is waiting.
//
// Coroutines take their arguments by value (or by pointer or non-const reference, for objects that outlive them), and a
// lambda that is a coroutine captures nothing. Because of bugs in g++ 12, don't put co_await in a condition or in a
// statement with ?:, and name a braced argument in the line before. The compiler and AwaitTrapTest check these rules.
template <class T = void>
class [[nodiscard]] Task {
public:
    using promise_type = detail::Promise<T>;

    Task() = default;
    Task(Task&& other) noexcept : _promise(std::exchange(other._promise, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(_promise, other._promise);
        return *this;
    }
    ~Task() {
        if (_promise) _promise->Destroy();
    }

    bool IsDone() const { return !_promise || _promise->IsDone(); }

    // A task that is kept can be awaited by several, and again: the result stays in it.
    auto operator co_await() &;
    auto operator co_await() &&;

private:
    friend promise_type;
    friend void Spawn(Life& life, Task<>&& task);
    friend void Detach(Task<>&& task);
    template <class U, size_t N>
    friend class detail::TaskWait;

    explicit Task(promise_type* promise) : _promise(promise) {}

    promise_type* _promise = nullptr;
};

// Ties a task that is not awaited to an owner. When the owner ends, the task ends at its current wait. An unhandled
// exception is logged; a cancellation is silent.
void Spawn(Life& life, Task<>&& task);

// The same without an owner. For steps that must end by themselves whatever becomes of their starter.
void Detach(Task<>&& task);

namespace detail {

template <class T>
class Promise : public PromiseBase {
public:
    Promise() { _frame = std::coroutine_handle<Promise>::from_promise(*this); }
    Task<T> get_return_object() { return Task<T>(this); }
    template <class Value>
    void return_value(Value&& value) {
        _result.emplace(std::forward<Value>(value));
    }
    T& Result() {
        Rethrow();
        return *_result;
    }

private:
    std::optional<T> _result;
};

template <>
class Promise<void> : public PromiseBase {
public:
    Promise() { _frame = std::coroutine_handle<Promise>::from_promise(*this); }
    Task<void> get_return_object() { return Task<void>(this); }
    void return_void() const noexcept {}
    void Result() { Rethrow(); }
};

// Waits for the end of another task; N tokens apply to all waits of that task.
template <class T, size_t N>
class TaskWait final : public Wait {
public:
    template <class... Tokens>
    explicit TaskWait(Task<T>&& task, const Tokens&... tokens)
        : _owned(std::move(task)), _awaited(_owned._promise), _tokens(this, tokens...) {}
    explicit TaskWait(Task<T>& task) : _awaited(task._promise), _tokens(this) {}
    ~TaskWait() override { Leave(); }

    bool await_ready() const noexcept { return !_awaited || _awaited->IsDone(); }
    decltype(auto) await_resume() {
        Wait::await_resume();
        if constexpr (std::is_void_v<T>) {
            if (_awaited) _awaited->Result();
        } else {
            return Result();
        }
    }

    void Cancel() override {
        if (_owned._promise)
            _awaited->Cancel();   // its own wait throws, and the exception propagates to here
        else
            Wait::Cancel();
    }
    PromiseBase* Awaited() const override { return _awaited; }
    void ForgetAwaited() override { _awaited = nullptr; }

protected:
    bool IsTokenCancelled() const override { return _tokens.IsAnyCancelled(); }
    bool Start() override {
        _awaited->_waiters.PushBack(*this);
        _tokens.Listen();
        return true;
    }
    void Leave() override {
        _tokens.Leave();
        Unlink();
    }
    bool StartCancelled() override {
        if (!_owned._promise) return Wait::StartCancelled();
        _awaited->Cancel();
        return !_awaited->IsDone() && Start();
    }

private:
    // The result is copied from a stored task, and moved from a temporary one.
    T Result() {
        if (_owned._promise) return std::move(_awaited->Result());
        return _awaited->Result();
    }

    Task<T> _owned;
    Promise<T>* _awaited;
    TokenLinks<N> _tokens;
};

template <class T, class... Tokens>
Task<T> AwaitWithToken(Task<T> task, Tokens... tokens) {
    co_return co_await TaskWait<T, sizeof...(Tokens)>(std::move(task), tokens...);
}

}   // namespace detail

template <class T>
auto Task<T>::operator co_await() & {
    return detail::TaskWait<T, 0>(*this);
}
template <class T>
auto Task<T>::operator co_await() && {
    return detail::TaskWait<T, 0>(std::move(*this));
}

// Attaches tokens to all waits of a task, from outside.
template <class T>
Task<T> WithToken(Task<T> task, const Token auto&... tokens) {
    return detail::AwaitWithToken(std::move(task), CancelToken(tokens)...);
}

// Ends when all tasks have ended, and then throws the first exception, if there was one.
Task<> All(std::vector<Task<>> tasks);

template <class... Tasks>
requires(std::is_same_v<Tasks, Task<>>&&...) Task<> All(Task<> first, Tasks... others) {
    std::vector<Task<>> tasks;
    tasks.push_back(std::move(first));
    (tasks.push_back(std::move(others)), ...);
    return All(std::move(tasks));
}

namespace detail {

// Whether a parameter of this type may refer to a temporary of the caller, which is gone after the first wait.
template <class T>
constexpr bool MayDangle = std::is_rvalue_reference_v<T> || std::is_same_v<T, std::string_view>;
template <class T>
constexpr bool MayDangle<const T&> = true;
template <class T, size_t N>
constexpr bool MayDangle<std::span<T, N>> = true;

// The first parameter may also be the object of a const member function, which is taken to have an owner if it can't be
// copied, or a lambda, whose type is still incomplete here.
template <class T>
constexpr bool MayDangleFirst = MayDangle<T>;
template <class T>
constexpr bool MayDangleFirst<const T&> = requires(const T& object) {
    sizeof(T), T(object);
};

}   // namespace detail

}   // namespace engine

template <class T, class First, class... Others>
struct std::coroutine_traits<engine::Task<T>, First, Others...> {
    static_assert(!engine::detail::MayDangleFirst<First> && (!engine::detail::MayDangle<Others> && ...),
                  "a coroutine outlives the call: pass by value or pointer, not by const&, && or view");
    using promise_type = engine::detail::Promise<T>;
};
