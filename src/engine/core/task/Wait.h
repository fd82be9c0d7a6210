#pragma once

#include "engine/core/collection/LinkedList.h"
#include "engine/core/task/Cancel.h"

#include <array>
#include <coroutine>
#include <exception>
#include <functional>
#include <type_traits>
#include <utility>

// The waits that a task can await. They never end in the frame in which they began, and those due in one frame end in
// the order in which they began. Each takes any number of cancel tokens.
namespace engine {

namespace detail {

class PromiseBase;

// One suspended step of a task. It is stored in the frame of the waiting coroutine.
class Wait : public Link {
public:
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> waiting) {
        return Begin(waiting.promise());
    }
    void await_resume() const {
        if (_cancelled) throw Cancelled{};
    }

    // These resume the task inside the call: with Cancelled, or normally.
    virtual void Cancel();
    void End();

    // The task whose end is waited for, if it is that kind of wait.
    virtual PromiseBase* Awaited() const { return nullptr; }
    virtual void ForgetAwaited() {}

protected:
    Wait() = default;
    virtual ~Wait() = default;

    virtual bool IsTokenCancelled() const { return false; }
    // Returns false if there is nothing to wait for.
    virtual bool Start() = 0;
    // The source and the tokens forget the wait.
    virtual void Leave() { Unlink(); }
    // The task was cancelled before the wait began. It resumes immediately unless this returns true.
    virtual bool StartCancelled();

    bool _cancelled = false;

private:
    friend class PromiseBase;

    bool Begin(PromiseBase& waiting);

    PromiseBase* _waiting = nullptr;
};

// Ties a wait to the tokens it was given.
template <size_t N>
class TokenLinks {
public:
    template <class... Tokens>
    TokenLinks(Wait* wait, const Tokens&... tokens) : _links{TokenLink(wait, tokens)...} {}

    bool IsAnyCancelled() const {
        for (const TokenLink& link : _links)
            if (link.IsCancelled()) return true;
        return false;
    }
    void Listen() {
        for (TokenLink& link : _links) link.Listen();
    }
    void Leave() {
        for (TokenLink& link : _links) link.Unlink();
    }

private:
    std::array<TokenLink, N> _links;
};
template <>
class TokenLinks<0> {
public:
    explicit TokenLinks(Wait*) {}
    bool IsAnyCancelled() const { return false; }
    void Listen() {}
    void Leave() {}
};

enum class WaitClock : uint8_t { Game, Unscaled, Frames };
struct WaitTime {
    WaitClock Clock;
    double Amount;
    bool Asks = false;   // once the time has come, until it is over
};

// Waits that the loop checks once a frame.
class ScheduledWait : public Wait {
public:
    // Called only once the time has passed.
    virtual bool IsOver() { return true; }

protected:
    explicit ScheduledWait(const WaitTime& time) : _amount(time.Amount), _clock(time.Clock), _asks(time.Asks) {}
    ~ScheduledWait() override { LeaveSchedule(); }

    bool Start() override;
    void Leave() override { LeaveSchedule(); }

private:
    friend class Scheduler;
    void LeaveSchedule();

    double _amount;
    size_t _place = size_t(-1);
    WaitClock _clock;
    bool _asks;
};

template <class Condition>
class ConditionWait : public ScheduledWait {
public:
    explicit ConditionWait(const Condition& condition)
        : ScheduledWait({WaitClock::Frames, 1, true}), _condition(condition) {}

    bool IsOver() override {
        try {
            return _condition();
        } catch (...) {
            _error = std::current_exception();
            return true;
        }
    }
    void await_resume() const {
        if (_error) std::rethrow_exception(_error);
        ScheduledWait::await_resume();
    }

private:
    Condition _condition;
    std::exception_ptr _error;
};

// Any kind of wait, which also ends with one of its tokens.
template <class Kind, size_t N>
class WithTokens final : public Kind {
public:
    template <class Source, class... Tokens>
    explicit WithTokens(Source&& source, const Tokens&... tokens)
        : Kind(std::forward<Source>(source)), _tokens(this, tokens...) {}

protected:
    bool IsTokenCancelled() const override { return _tokens.IsAnyCancelled(); }
    bool Start() override {
        _tokens.Listen();
        return Kind::Start();
    }
    void Leave() override {
        _tokens.Leave();
        Kind::Leave();
    }

private:
    TokenLinks<N> _tokens;
};

template <class... Tokens>
auto After(WaitClock clock, double amount, const Tokens&... tokens) {
    return WithTokens<ScheduledWait, sizeof...(tokens)>(WaitTime{clock, amount}, tokens...);
}

template <class Awaiter>
class QuietWait {
public:
    // The awaiter is built in place: it can't be moved.
    template <class Make>
    explicit QuietWait(Make make) : _awaiter(make()) {}

    bool await_ready() { return _awaiter.await_ready(); }
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> waiting) {
        return _awaiter.await_suspend(waiting);
    }
    bool await_resume() {
        try {
            static_cast<void>(_awaiter.await_resume());
            return true;
        } catch (const Cancelled&) {
            return false;
        }
    }

private:
    Awaiter _awaiter;
};

}   // namespace detail

template <class T>
concept Token = std::is_convertible_v<T, CancelToken>;

auto NextFrame(const Token auto&... tokens) { return detail::After(detail::WaitClock::Frames, 1, tokens...); }

auto Frames(int count, const Token auto&... tokens) {
    return detail::After(detail::WaitClock::Frames, count < 1 ? 1 : count, tokens...);
}

namespace detail {
// g++ 12 destroys twice what a lambda holds that is written inside a co_await.
template <class Function>
constexpr void CheckAwaited() {
    static_assert(std::is_trivially_destructible_v<Function>, "name this lambda in a line before the co_await");
}
}   // namespace detail

// Milliseconds of game time; 0 or less is the next frame. Ends in the first frame in which the frame times since its
// start reach it.
auto Delay(double ms, const Token auto&... tokens) {
    if (ms <= 0) return NextFrame(tokens...);
    return detail::After(detail::WaitClock::Game, ms / 1000, tokens...);
}

// The same in unscaled time: it also ends while the game is paused.
auto DelayReal(double ms, const Token auto&... tokens) {
    if (ms <= 0) return NextFrame(tokens...);
    return detail::After(detail::WaitClock::Unscaled, ms / 1000, tokens...);
}

// Checks once a frame. An exception in the condition is thrown in the waiting task. A condition that holds more than
// numbers and pointers gets a name before the wait.
template <class Condition>
auto Until(const Condition& condition, const Token auto&... tokens) {
    return detail::WithTokens<detail::ConditionWait<Condition>, sizeof...(tokens)>(condition, tokens...);
}
template <class Condition>
auto Until(const Condition&& condition, const Token auto&... tokens) {
    detail::CheckAwaited<Condition>();
    return detail::WithTokens<detail::ConditionWait<Condition>, sizeof...(tokens)>(condition, tokens...);
}

// Returns false instead of throwing Cancelled: const bool isOver = co_await Quiet(Delay(500, token));
template <class Awaitable>
auto Quiet(Awaitable&& awaitable) {
    if constexpr (requires { std::forward<Awaitable>(awaitable).operator co_await(); }) {
        const auto make = [&] { return std::forward<Awaitable>(awaitable).operator co_await(); };
        return detail::QuietWait<decltype(make())>(make);
    } else {
        return detail::QuietWait<Awaitable&>([&]() -> Awaitable& { return awaitable; });
    }
}

}   // namespace engine
