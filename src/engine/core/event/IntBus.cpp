/*
 * Hands payloads to the table as untyped pointers, which the header's templates cast back to the
 * payload type of the event.
 */
#include "engine/core/event/IntBus.h"

#include "engine/core/Callback.h"
#include "engine/core/event/EventTable.h"

namespace engine {

IntBus::IntBus() : _table(std::make_unique<EventTable<const void*>>()) {}
// Defined here because unique_ptr needs the complete EventTable to delete it.
IntBus::~IntBus() = default;

Subscription IntBus::AddErased(AnyEventId event, Callback<void(const void*)> handler) {
    return _table->Add(uint32_t(event.Number), std::move(handler));
}

void IntBus::SendErased(AnyEventId event, const void* payload) {
    _table->CallNewestFirst(uint32_t(event.Number), payload);
}

}   // namespace engine
