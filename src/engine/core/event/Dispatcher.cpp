/*
 * Delivers messages to the handlers of one type and filter, inside Send or, when delayed, from a
 * queue checked in the Tasks step of the loop.
 */
#include "engine/core/event/Dispatcher.h"

#include "engine/core/Clock.h"
#include "engine/core/task/Loop.h"

#include <algorithm>

namespace engine {
namespace {

// Without the multiplication, a pair and its swap would share a key.
uint64_t Key(EventName type, EventName filter) { return type.Hash() * 0x9E3779B97F4A7C15ull ^ filter.Hash(); }

}   // namespace

Dispatcher::Dispatcher() {
    _calls = Loop::At(Step::Tasks).Add([this] { SendDue(); });
}

Subscription Dispatcher::Add(EventName type, EventName filter, Handler handler) {
    return _table.Add(Key(type, filter), std::move(handler));
}

void Dispatcher::Send(EventName type, EventName filter, std::shared_ptr<Message> message, double delaySeconds) {
    const uint64_t key = Key(type, filter);
    if (delaySeconds <= 0)
        _table.CallNewestFirst(key, message);
    else
        _delayed.push_back({Clock::Time() + delaySeconds, key, std::move(message)});
}

// Messages due in the same pass go out in the order sent, not by due time.
void Dispatcher::SendDue() {
    const auto isDue = [now = Clock::Time()](const Delayed& delayed) { return delayed.due <= now; };
    // One at a time: a handler may send again or clear the queue.
    for (auto next = std::find_if(_delayed.begin(), _delayed.end(), isDue); next != _delayed.end();
         next = std::find_if(_delayed.begin(), _delayed.end(), isDue)) {
        // Moved out first, as a handler's delayed Send may reallocate the queue.
        const Delayed delayed = std::move(*next);
        _delayed.erase(next);
        _table.CallNewestFirst(delayed.key, delayed.message);
    }
}

}   // namespace engine
