#pragma once

#include "engine/core/EventTable.h"

#include <concepts>
#include <type_traits>

namespace engine {

// Base of what travels on the integer bus.
struct Message {
    virtual ~Message() = default;
};

// Messages by number. A message reaches its handlers inside the call, the newest first; without one it is dropped.
class IntBus {
public:
    // The handler takes a particular message, for example const DownEvent&, or the base as a pointer, or nothing.
    // One that takes a particular message is not called for another kind or for none.
    template <class Handler>
    Subscription Add(int id, Handler handler) {
        if constexpr (std::invocable<Handler>) {
            return AddAny(id, [handler = std::move(handler)](const Message*) mutable { handler(); });
        } else if constexpr (std::invocable<Handler, const Message*>) {
            return AddAny(id, std::move(handler));
        } else {
            return AddParticular(id, std::function(std::move(handler)));
        }
    }

    void Send(int id, const Message* message = nullptr) { _table.CallNewestFirst(uint32_t(id), message); }
    void Send(int id, const Message& message) { Send(id, &message); }

private:
    using Table = EventTable<const Message*>;

    Subscription AddAny(int id, Table::Handler handler) { return _table.Add(uint32_t(id), std::move(handler)); }

    template <class Kind>
    Subscription AddParticular(int id, std::function<void(const Kind&)> handler) {
        return AddAny(id, [handler = std::move(handler)](const Message* message) {
            if (const auto* particular = dynamic_cast<const Kind*>(message)) handler(*particular);
        });
    }

    Table _table;
};

}   // namespace engine
