/*
 * Calls hooks in order while the list may change under the walk. New hooks wait in _added until
 * the next call begins, and those ended during a call are only marked, so _hooks neither grows nor
 * shrinks while Call walks it.
 */
#include "engine/core/event/Hooks.h"

#include "engine/core/Callback.h"
#include "engine/core/Errors.h"

#include <algorithm>

namespace engine {

Subscription HookList::Add(int order, Callback<void()> hook) {
    _added.push_back({order, ++_lastId, std::move(hook)});
    return Subscription(*this, 0, _lastId);
}

void HookList::Call() {
    if (_isCalling) return;   // a hook that drives the loop would call itself
    TakeAdded();
    _isCalling = true;
    for (Hook& hook : _hooks)
        if (!hook.isGone) CallGuarded("a hook", hook.function);
    _isCalling = false;
}

void HookList::TakeAdded() {
    if (_hasGone) std::erase_if(_hooks, [](const Hook& hook) { return hook.isGone; });
    _hasGone = false;
    if (_added.empty()) return;
    // Inserting behind equal orders keeps them by age: a new 0 among 0, 0, 5 becomes the third.
    for (Hook& hook : _added)
        _hooks.insert(std::ranges::upper_bound(_hooks, hook.order, {}, &Hook::order), std::move(hook));
    _added.clear();
}

void HookList::Forget(uint64_t, uint64_t handlerId) {
    if (std::erase_if(_added, [&](const Hook& hook) { return hook.id == handlerId; })) return;
    for (Hook& hook : _hooks) {
        if (hook.id != handlerId) continue;
        hook.isGone = _hasGone = true;
        return;
    }
}

}   // namespace engine
