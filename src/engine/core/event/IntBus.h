#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/Subscription.h"

#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

template <class Argument>
class EventTable;

// The number of an event. It is enough for listening without the payload, for example in a list of different events.
struct AnyEventId {
    int Number;

    bool operator==(const AnyEventId&) const = default;
};

// An event and the type of its payload: `inline constexpr EventId<ItemsFly> OnGoldChange{702};`
template <class Payload = void>
struct EventId : AnyEventId {
    explicit constexpr EventId(int number) : AnyEventId{number} {}
};

// An event bus with numbered events. Handlers run inside Send, the newest first. An exception in one is logged, and the
// others still run.
//
//     _life.Keep(bus.Add(OnGoldChange, [](const ItemsFly& change) { … }));
//     bus.Send(OnGoldChange, {.Num = 50});
class IntBus {
public:
    IntBus();
    ~IntBus();

    // The handler takes the event's payload, or nothing.
    template <std::invocable Handler>
    Subscription Add(AnyEventId event, Handler handler) {
        return AddErased(event, [handler = std::move(handler)](const void*) mutable { return handler(); });
    }
    template <class Payload, std::invocable<const Payload&> Handler>
    Subscription Add(EventId<Payload> event, Handler handler) {
        return AddErased(event, [handler = std::move(handler)](const void* payload) mutable {
            return handler(*static_cast<const Payload*>(payload));
        });
    }

    void Send(EventId<> event) { SendErased(event, nullptr); }
    template <class Payload>
    void Send(EventId<Payload> event, const std::type_identity_t<Payload>& payload) {
        SendErased(event, &payload);
    }

private:
    Subscription AddErased(AnyEventId event, Callback<void(const void*)> handler);
    void SendErased(AnyEventId event, const void* payload);

    std::unique_ptr<EventTable<const void*>> _table;
};

}   // namespace engine
