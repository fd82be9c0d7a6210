#pragma once

#include "engine/core/task/Wait.h"

#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>

namespace engine {

// A result that comes from elsewhere: a callback, another thread's answer, a button. Copies are the same completion.
// The first of Resolve, Fail and Cancel wins; waiting tasks resume inside that call. If the last copy is destroyed
// unresolved, the waiting tasks are cancelled.
template <class T = void>
class Completion {
    using Stored = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    struct State {
        std::optional<Stored> result;
        std::exception_ptr error;
        bool isOver = false;
        LinkedList<detail::Wait> waiters;

        ~State() {
            while (detail::Wait* waiter = waiters.First()) waiter->Cancel();
        }
    };

    class Waiting : public detail::Wait {
    public:
        explicit Waiting(State& state) : _state(&state) {}
        bool await_ready() const noexcept { return _state->isOver; }
        T await_resume() const {
            Wait::await_resume();
            if (_state->error) std::rethrow_exception(_state->error);
            if constexpr (std::is_copy_constructible_v<Stored> && !std::is_void_v<T>)
                return *_state->result;
            else if constexpr (!std::is_void_v<T>)
                return std::move(*_state->result);
        }

    protected:
        bool Start() override {
            _state->waiters.PushBack(*this);
            return true;
        }

    private:
        State* _state;
    };

public:
    Completion() : _state(std::make_shared<State>()) {}

    bool IsOver() const { return _state->isOver; }

    template <class... Value>
    void Resolve(Value&&... value) {
        End([&](State& state) { state.result.emplace(std::forward<Value>(value)...); });
    }
    void Fail(std::exception_ptr error) {
        End([&](State& state) { state.error = std::move(error); });
    }
    void Cancel() { Fail(std::make_exception_ptr(Cancelled{})); }

    auto operator co_await() const { return Waiting(*_state); }
    auto Wait(const Token auto&... tokens) const {
        return detail::WithTokens<Waiting, sizeof...(tokens)>(*_state, tokens...);
    }

private:
    template <class Fill>
    void End(Fill fill) {
        if (_state->isOver) return;
        const auto state = _state;
        fill(*state);
        state->isOver = true;
        while (detail::Wait* waiter = state->waiters.First()) waiter->End();
    }

    std::shared_ptr<State> _state;
};

}   // namespace engine
