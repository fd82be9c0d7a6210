#pragma once

#include "engine/core/Log.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/pool/PoolCalls.h"

#include <algorithm>
#include <deque>
#include <string>
#include <string_view>
#include <utility>

namespace game {

// A pool of objects of many kinds, each under a string key such as the path of its template, which is also passed to
// its callbacks. It is like ObjectPool, but first in, first out.
template <class T, class... Args>
class MultiPlePool {
public:
    // `maxSize` counts the objects of all kinds.
    explicit MultiPlePool(PoolCalls<T, std::string_view, Args...> calls, size_t maxSize = 1000)
        : _calls(std::move(calls)), _maxSize(maxSize) {}
    ~MultiPlePool() { ClearAll(); }
    MultiPlePool(const MultiPlePool&) = delete;
    MultiPlePool& operator=(const MultiPlePool&) = delete;

    // Returns null for an empty key.
    T Get(std::string_view key, Args... args) {
        T object{};
        if (key.empty()) return object;
        std::deque<T>* parked = _pools.Find(key);
        if (parked && !parked->empty()) {
            object = std::move(parked->front());
            parked->pop_front();
            --_allCount;
        } else if (_calls.Create) {
            object = _calls.Create(key, args...);
        }
        if (_calls.OnGet) _calls.OnGet(object, key, args...);
        return object;
    }

    // A full pool destroys the object without releasing it. An object that is in the pool already is ignored.
    void Release(std::string_view key, T object) {
        if (!object || key.empty()) return;
        std::deque<T>& parked = _pools[key];
        if (std::find(parked.begin(), parked.end(), object) != parked.end())
            return engine::Log(engine::LogLevel::Warning, "对象池中已有此对象，重复回收无效！");
        if (_allCount >= _maxSize) {
            if (_calls.OnDestroy) _calls.OnDestroy(object);
            return;
        }
        parked.push_back(std::move(object));
        ++_allCount;
        if (_calls.Release) _calls.Release(parked.back());
    }

    void Clear(std::string_view key) {
        std::deque<T>* parked = _pools.Find(key);
        if (!parked) return;
        std::deque<T> gone = std::exchange(*parked, {});
        _pools.Remove(key);
        _allCount -= gone.size();
        for (T& object : gone)
            if (_calls.OnDestroy) _calls.OnDestroy(object);
    }
    void ClearAll() {
        for (const std::string& key : _pools.Keys()) Clear(key);
    }

    // Nothing in the game calls these yet.
    size_t AllCount() const { return _allCount; }
    // Returns null when there are none.
    const std::deque<T>* GetAllWithKey(std::string_view key) const {
        const std::deque<T>* parked = _pools.Find(key);
        return parked && !parked->empty() ? parked : nullptr;
    }

private:
    PoolCalls<T, std::string_view, Args...> _calls;
    size_t _maxSize;
    size_t _allCount = 0;
    engine::OrderedMap<std::string, std::deque<T>> _pools;
};

}   // namespace game
