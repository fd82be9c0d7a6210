/*
 * Stores handlers under the hash of the event's name and passes them the sender's arguments by
 * reference.
 */
#include "engine/core/event/TextBus.h"

#include "engine/core/value/Value.h"

namespace engine {

TextBus::TextBus() = default;
TextBus::~TextBus() = default;

void TextBus::Clear() { _table.Clear(); }

Subscription TextBus::Add(EventName name, Handler handler) {
    // The empty subscription returned here is inactive, so Alive doesn't count it.
    if (name.IsEmpty() || !handler) return {};
    return _table.Add(name.Hash(), std::move(handler));
}

void TextBus::Notify(EventName name, const Args& args) { _table.CallOldestFirst(name.Hash(), args); }

void TextBus::Notify(EventName name) {
    static const Args none;
    Notify(name, none);
}

}   // namespace engine
