#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/Subscription.h"

#include <vector>

namespace engine {

// Functions that are called together, by order number, then by age. One added during a call of the list is first called
// in the next; an exception ends only the function that threw it.
class HookList final : public HandlerSource {
public:
    Subscription Add(int order, Callback<void()> hook);
    Subscription Add(Callback<void()> hook) { return Add(0, std::move(hook)); }

    void Call();

    void Forget(uint64_t key, uint64_t handlerId) override;

private:
    struct Hook {
        int order;
        uint64_t id;
        Callback<void()> function;
        bool isGone = false;
    };

    void TakeAdded();

    std::vector<Hook> _hooks, _added;
    uint64_t _lastId = 0;
    bool _isCalling = false;
    bool _hasGone = false;
};

}   // namespace engine
