#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Recycling.h"
#include "engine/core/event/Subscription.h"

#include <bit>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

// Handlers by a 64-bit key; both event buses are built on it. A dispatch calls the handlers that were registered when
// it began, even one that is removed meanwhile, but none whose subscription has been destroyed.
template <class Argument>
class EventTable final : public HandlerSource {
public:
    using Handler = Callback<void(Argument)>;

    Subscription Add(uint64_t key, Handler handler) {
        List& list = FindOrAdd(key);
        list.entries.push_back(std::make_unique<Entry>(Entry{{}, ++_lastId, std::move(handler)}));
        return Subscription(*this, key, _lastId);
    }

    void Forget(uint64_t key, uint64_t handlerId) override { End(key, handlerId, never); }
    void ForgetSoon(uint64_t key, uint64_t handlerId) override { End(key, handlerId, ++_moment); }

    void Clear() {
        ++_moment;
        for (const Slot& slot : _slots) {
            if (!slot.list) continue;
            for (const auto& entry : slot.list->entries) entry->end = std::min(entry->end, _moment);
            _untidy.push_back(slot.key);
        }
        if (!_walks) Tidy();
    }

    size_t Keys() const { return _count; }

    // Oldest first; a handler's exception ends the dispatch and reaches the caller.
    void CallOldestFirst(uint64_t key, Argument argument) {
        List* list = Find(key);
        if (!list) return;
        const Walk walk(*this);
        if (walk.IsTooDeep()) return;
        for (size_t i = 0, count = list->entries.size(); i < count; ++i) {
            const Entry& entry = *list->entries[i];
            if (walk.Hears(entry)) entry.handler(argument);
        }
    }

    // Newest first; an error ends only its handler.
    void CallNewestFirst(uint64_t key, Argument argument) {
        List* list = Find(key);
        if (!list) return;
        const Walk walk(*this);
        if (walk.IsTooDeep()) return;
        for (size_t i = list->entries.size(); i-- > 0;) {
            const Entry& entry = *list->entries[i];
            if (walk.Hears(entry)) CallGuarded("an event handler", [&] { entry.handler(argument); });
        }
    }

private:
    static constexpr uint64_t never = 0, open = ~uint64_t(0);
    struct Entry : Recycled {
        uint64_t id;
        Handler handler;
        uint64_t end = open;   // when it was removed; dispatches that began earlier still call it
    };
    struct List : Recycled {
        RecycledVector<std::unique_ptr<Entry>> entries;
    };
    struct Slot {
        uint64_t key = 0;
        std::unique_ptr<List> list;
    };

    // Nothing is erased during a dispatch. Handlers may send further events, up to a limit on nesting.
    class Walk {
    public:
        explicit Walk(EventTable& table) : _table(table), _outer(table._walks), _begin(++table._moment) {
            _table._walks = _outer + 1;
        }
        ~Walk() {
            _table._walks = _outer;
            if (_outer == 0 && !_table._untidy.empty()) _table.Tidy();
        }
        Walk(const Walk&) = delete;
        Walk& operator=(const Walk&) = delete;

        bool Hears(const Entry& entry) const { return entry.end > _begin; }
        bool IsTooDeep() const {
            if (_outer < mostNested) return false;
            Log(LogLevel::Error, "an event was dropped: ", mostNested, " handlers send inside each other");
            return true;
        }

    private:
        static constexpr int mostNested = 100;

        EventTable& _table;
        const int _outer;
        const uint64_t _begin;
    };

    void End(uint64_t key, uint64_t handlerId, uint64_t moment) {
        List* list = Find(key);
        if (!list) return;
        for (const auto& entry : list->entries)
            if (entry->id == handlerId) entry->end = moment;
        _untidy.push_back(key);
        if (!_walks) Tidy();
    }

    void Tidy() {
        // The handlers die outside the lists: their captures may end further subscriptions.
        RecycledVector<std::unique_ptr<Entry>> gone;
        for (const uint64_t key : std::exchange(_untidy, {})) {
            List* list = Find(key);
            if (!list) continue;
            std::erase_if(list->entries, [&](std::unique_ptr<Entry>& entry) {
                if (entry->end == open) return false;
                gone.push_back(std::move(entry));
                return true;
            });
            if (list->entries.empty()) RemoveSlot(IndexOf(key));
        }
    }

    // Open addressing: a key is stored in its home slot or in the next free one.
    size_t Home(uint64_t key) const { return size_t((key * 0x9E3779B97F4A7C15ull) >> _shift); }

    size_t IndexOf(uint64_t key) const {
        size_t i = Home(key);
        while (_slots[i].list && _slots[i].key != key) i = (i + 1) & (_slots.size() - 1);
        return i;
    }

    List* Find(uint64_t key) const { return _count ? _slots[IndexOf(key)].list.get() : nullptr; }

    List& FindOrAdd(uint64_t key) {
        if (_count * 2 >= _slots.size()) Grow();
        Slot& slot = _slots[IndexOf(key)];
        if (!slot.list) {
            slot = {key, std::make_unique<List>()};
            ++_count;
        }
        return *slot.list;
    }

    void Grow() {
        std::vector<Slot> old = std::exchange(_slots, std::vector<Slot>(_slots.empty() ? 8 : _slots.size() * 2));
        _shift = 64 - std::countr_zero(_slots.size());
        for (Slot& slot : old)
            if (slot.list) _slots[IndexOf(slot.key)] = std::move(slot);
    }

    void RemoveSlot(size_t hole) {
        _slots[hole].list.reset();
        --_count;
        // Those behind the hole that belong further ahead move up.
        const size_t mask = _slots.size() - 1;
        for (size_t i = (hole + 1) & mask; _slots[i].list; i = (i + 1) & mask) {
            const size_t home = Home(_slots[i].key);
            if (((i - home) & mask) < ((i - hole) & mask)) continue;
            _slots[hole] = std::move(_slots[i]);
            hole = i;
        }
    }

    std::vector<Slot> _slots;
    RecycledVector<uint64_t> _untidy;   // keys whose lists hold handlers that are gone
    int _walks = 0;
    uint64_t _moment = 0;
    size_t _count = 0;
    int _shift = 63;
    uint64_t _lastId = 0;
};

}   // namespace engine
