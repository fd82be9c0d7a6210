#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Recycling.h"
#include "engine/core/event/EventName.h"
#include "engine/core/event/EventTable.h"

namespace engine {

class Value;
using Args = RecycledVector<Value>;

// An event bus with named events. Handlers run inside Notify, the oldest first; one that was added twice is called
// twice. An exception in a handler ends the notification and reaches the sender.
class TextBus {
public:
    using Handler = Callback<void(const Args&)>;

    TextBus();
    ~TextBus();

    Subscription Add(EventName name, Handler handler);
    void Notify(EventName name, const Args& args);
    void Notify(EventName name);
    void Clear();

private:
    EventTable<const Args&> _table;
};

}   // namespace engine
