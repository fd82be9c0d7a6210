/*
 * Keeps the handlers of one object and calls them by event name and phase. Adding, removing and
 * calling each take the next number of one counter, so a call can tell what was removed before it
 * began. Remove only marks an entry, and Tidy takes the marked ones out while no call is running,
 * so a handler may add or remove handlers.
 */
#include "engine/ui/UiEvent.h"

#include "engine/core/Errors.h"

#include <algorithm>

namespace engine {
namespace {

// Whether a hit test must find an object with a handler for this event.
bool IsOfTouch(uint64_t name) {
    using namespace UiEvents;
    for (const EventName other : {SizeChanged, Changed, Submit, FocusIn, FocusOut, Scroll, ScrollEnd, PageEnd})
        if (other.Hash() == name) return false;
    return true;
}

}   // namespace

uint64_t UiHandlers::Add(EventName name, UiHandler handler, Phase phase) {
    if (!handler) return 0;
    _entries.push_back(std::make_unique<Entry>(Entry{name.Hash(), ++_moment, 0, std::move(handler), phase, false}));
    if (IsOfTouch(name.Hash())) ++_touchHandlers;
    return _moment;
}

void UiHandlers::Remove(Entry& entry, bool hasEnded) {
    if (hasEnded) entry.HasEnded = true;
    // A second removal stops here, or the touch count would fall twice.
    if (entry.RemovedAt) return;
    entry.RemovedAt = ++_moment;
    _hasRemoved = true;
    if (IsOfTouch(entry.Name)) --_touchHandlers;
}

void UiHandlers::Clear(EventName name) {
    for (const auto& entry : _entries)
        if (entry->Name == name.Hash()) Remove(*entry, false);
    if (!_calls) Tidy();
}

void UiHandlers::EndAll() {
    for (const auto& entry : _entries) Remove(*entry, true);
    ForgetRefs();
}

void UiHandlers::Forget(uint64_t, uint64_t handlerId) {
    for (const auto& entry : _entries)
        if (entry->Id == handlerId) Remove(*entry, true);
    if (!_calls) Tidy();
}

bool UiHandlers::Has(EventName name) const {
    return std::any_of(_entries.begin(), _entries.end(),
                       [&](const auto& entry) { return entry->Name == name.Hash() && !entry->RemovedAt; });
}

void UiHandlers::Call(EventName name, UiEvent& event, Phase phase) {
    const uint64_t began = ++_moment;
    ++_calls;
    // The count is taken once, so handlers added meanwhile wait for the next call. Entries stay
    // where they are when the vector grows.
    for (size_t i = 0, count = _entries.size(); i < count; ++i) {
        const Entry& entry = *_entries[i];
        if (entry.Name != name.Hash() || entry.When != phase || entry.HasEnded) continue;
        // With handlers added at 1 and 2 and a call begun at 3, the first may remove the second at
        // 4: 4 < 3 is false, so it still runs.
        if (entry.RemovedAt && entry.RemovedAt < began) continue;
        CallGuarded("a UI handler", [&] { entry.Handler(event); });
    }
    if (--_calls == 0 && _hasRemoved) Tidy();
}

void UiHandlers::Tidy() {
    if (!_hasRemoved) return;
    _hasRemoved = false;
    // The handlers die outside the list: their captures may end further subscriptions.
    std::vector<std::unique_ptr<Entry>> gone;
    std::erase_if(_entries, [&](std::unique_ptr<Entry>& entry) {
        if (!entry->RemovedAt) return false;
        gone.push_back(std::move(entry));
        return true;
    });
}

}   // namespace engine
