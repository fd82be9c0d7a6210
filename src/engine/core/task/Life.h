#pragma once

#include "engine/core/Recycling.h"
#include "engine/core/Ref.h"
#include "engine/core/collection/LinkedList.h"
#include "engine/core/event/Subscription.h"

#include <cstdint>

namespace engine {

namespace detail {
class PromiseBase;
}
template <class T>
class Task;

// Owns an object's tasks and subscriptions, and ends them when it is destroyed. Make it the last member of
// a window, component, entity or battle, so that it ends first.
class Life : public Referable {
public:
    Life() = default;
    ~Life();
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;

    // Ends all tasks and subscriptions and starts a new life, for pools that reuse an object.
    // References to the previous life become null.
    void Renew();
    // Ends the tasks and subscriptions only; references stay valid.
    void EndTasks();

    void Keep(Subscription subscription) { _subscriptions.push_back(std::move(subscription)); }

private:
    friend void Spawn(Life& life, Task<void>&& task);

    LinkedList<detail::PromiseBase> _tasks;
    RecycledVector<Subscription> _subscriptions;
    uint64_t _renewedAt = 0;
};

}   // namespace engine
