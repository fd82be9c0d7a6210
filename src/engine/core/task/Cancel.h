#pragma once

#include "engine/core/collection/LinkedList.h"

#include <memory>

namespace engine {

// Thrown at a cancelled wait. It is deliberately no std::exception, so that error handlers let it pass.
struct Cancelled {};

namespace detail {
class Wait;
class TokenLink;

struct CancelState {
    bool isCancelled = false;
    LinkedList<TokenLink> waits;
};
}   // namespace detail

// Waits that carry the token end when its source is cancelled. An empty token never is.
class CancelToken {
public:
    CancelToken() = default;
    bool IsCancelled() const { return _state && _state->isCancelled; }

private:
    friend class CancelSource;
    friend class detail::TokenLink;
    explicit CancelToken(std::shared_ptr<detail::CancelState> state) : _state(std::move(state)) {}

    std::shared_ptr<detail::CancelState> _state;
};

class CancelSource {
public:
    CancelSource() : _state(std::make_shared<detail::CancelState>()) {}

    // Ends every wait that carries the token, inside the call. A running task ends at its next wait.
    void Cancel();
    // In unscaled time, unless it is cancelled before.
    void CancelAfter(double ms);

    bool IsCancelled() const { return _state->isCancelled; }
    CancelToken Token() const { return CancelToken(_state); }
    operator CancelToken() const { return Token(); }

    // A cancelled source is replaced by a new one, for the next round of waits.
    void Fresh() {
        if (IsCancelled()) *this = CancelSource();
    }

private:
    std::shared_ptr<detail::CancelState> _state;
};

namespace detail {

class TokenLink : public Link {
public:
    TokenLink(Wait* wait, const CancelToken& token) : _wait(wait), _state(token._state) {}

    bool IsCancelled() const { return _state && _state->isCancelled; }
    void Listen() {
        if (_state) _state->waits.PushBack(*this);
    }
    Wait& Waiting() const { return *_wait; }

private:
    Wait* _wait;
    std::shared_ptr<CancelState> _state;
};

}   // namespace detail
}   // namespace engine
