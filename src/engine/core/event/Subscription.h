#pragma once

#include "engine/core/Ref.h"

#include <cstdint>
#include <utility>

namespace engine {

// Base of everything that stores handlers, such as an event bus.
class HandlerSource : public Referable {
public:
    virtual void Forget(uint64_t key, uint64_t handlerId) = 0;
    // The same for an owner that stays alive: a dispatch in progress may still call it.
    virtual void ForgetSoon(uint64_t key, uint64_t handlerId) { Forget(key, handlerId); }

protected:
    ~HandlerSource() = default;
};

// Keeps a handler registered for as long as it lives.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(HandlerSource& source, uint64_t key, uint64_t handlerId)
        : _source(source), _key(key), _handlerId(handlerId), _isActive(true) {
        ++_alive;
    }
    Subscription(Subscription&& other) noexcept { *this = std::move(other); }
    Subscription& operator=(Subscription&& other) noexcept {
        std::swap(_source, other._source);
        std::swap(_key, other._key);
        std::swap(_handlerId, other._handlerId);
        std::swap(_isActive, other._isActive);
        return *this;
    }
    ~Subscription() {
        Count();
        if (HandlerSource* source = _source.Get()) source->Forget(_key, _handlerId);
    }

    // The handler is no longer called from the next event on.
    void End() {
        HandlerSource* source = _isActive ? _source.Get() : nullptr;
        Count();
        if (source) source->ForgetSoon(_key, _handlerId);
    }

    // The number of active subscriptions.
    static int Alive() { return _alive; }

private:
    void Count() {
        if (std::exchange(_isActive, false)) --_alive;
    }

    static inline int _alive = 0;

    Ref<HandlerSource> _source;
    uint64_t _key = 0;
    uint64_t _handlerId = 0;
    bool _isActive = false;
};

}   // namespace engine
