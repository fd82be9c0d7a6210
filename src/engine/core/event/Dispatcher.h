#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/EventName.h"
#include "engine/core/event/EventTable.h"

#include <memory>
#include <vector>

namespace engine {

// Base of what a dispatcher carries.
struct Message {
    virtual ~Message() = default;
};

// Messages with a type and a filter, which reach the handlers of exactly that pair: inside the call, or after a delay
// in game time.
class Dispatcher {
public:
    using Handler = Callback<void(const std::shared_ptr<Message>&)>;

    Dispatcher();

    Subscription Add(EventName type, EventName filter, Handler handler);
    void Send(EventName type, EventName filter, std::shared_ptr<Message> message = nullptr, double delaySeconds = 0);

    void ClearMessages() { _delayed.clear(); }
    void ClearHandlers() { _table.Clear(); }

private:
    struct Delayed {
        double due;
        uint64_t key;
        std::shared_ptr<Message> message;
    };

    void SendDue();

    EventTable<const std::shared_ptr<Message>&> _table;
    std::vector<Delayed> _delayed;
    Subscription _calls;   // once a frame, after the tasks
};

}   // namespace engine
