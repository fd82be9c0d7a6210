#pragma once

#include "engine/core/Ref.h"

#include <cstdint>
#include <utility>

namespace engine {

// Something that keeps handlers and can forget one of them.
class HandlerSource : public Referable {
public:
    virtual void Forget(uint64_t key, uint64_t handlerId) = 0;

protected:
    ~HandlerSource() = default;
};

// Keep it: the handler is called for as long as this lives.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(HandlerSource& source, uint64_t key, uint64_t handlerId)
        : _source(source), _key(key), _handlerId(handlerId) {
        ++_alive;
    }
    Subscription(Subscription&& other) noexcept
        : _source(std::exchange(other._source, nullptr)),
          _key(other._key),
          _handlerId(std::exchange(other._handlerId, 0)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        std::swap(_source, other._source);
        std::swap(_key, other._key);
        std::swap(_handlerId, other._handlerId);
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        const uint64_t id = std::exchange(_handlerId, 0);
        if (id != 0) --_alive;
        if (HandlerSource* source = std::exchange(_source, nullptr).Get()) source->Forget(_key, id);
    }

    // How many there are.
    static int Alive() { return _alive; }

private:
    static inline int _alive = 0;

    Ref<HandlerSource> _source;
    uint64_t _key = 0;
    uint64_t _handlerId = 0;
};

}   // namespace engine
