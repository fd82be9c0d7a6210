#pragma once

#include "engine/core/EventTable.h"

#include <concepts>
#include <functional>
#include <typeinfo>
#include <utility>

namespace engine {

// Messages by number, with a record of any type or without one:
//     bus.Send(OnGoldChange, ItemsFly{.Num = 50});
// A message reaches its handlers inside the call, the newest first; without one it is dropped.
class IntBus {
public:
    // The handler takes nothing; or a particular record, const ItemsFly&, and is then called for that kind alone; or a
    // pointer to it, const ItemsFly*, which is none when another kind or nothing was sent.
    template <class Handler>
    Subscription Add(int id, Handler handler) {
        if constexpr (std::invocable<Handler>) {
            return AddAny(id, [handler = std::move(handler)](const Sent&) mutable { handler(); });
        } else {
            return AddParticular(id, std::function(std::move(handler)));
        }
    }

    void Send(int id) { _table.CallNewestFirst(uint32_t(id), Sent()); }
    template <class Record>
    void Send(int id, const Record& record) {
        _table.CallNewestFirst(uint32_t(id), Sent{&typeid(Record), &record});
    }

private:
    struct Sent {
        const std::type_info* Type = nullptr;
        const void* Record = nullptr;

        template <class T>
        const T* As() const {
            return Type && *Type == typeid(T) ? static_cast<const T*>(Record) : nullptr;
        }
    };
    using Table = EventTable<const Sent&>;

    Subscription AddAny(int id, Table::Handler handler) { return _table.Add(uint32_t(id), std::move(handler)); }

    template <class Record>
    Subscription AddParticular(int id, std::function<void(const Record&)> handler) {
        return AddAny(id, [handler = std::move(handler)](const Sent& sent) {
            if (const Record* record = sent.As<Record>()) handler(*record);
        });
    }
    template <class Record>
    Subscription AddParticular(int id, std::function<void(const Record*)> handler) {
        return AddAny(id, [handler = std::move(handler)](const Sent& sent) { handler(sent.As<Record>()); });
    }

    Table _table;
};

}   // namespace engine
