#pragma once

#include "engine/core/Log.h"
#include "framework/pool/PoolCalls.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace game {

// Keeps objects of one kind for another use. Nothing in the game has such a pool yet. T is what holds one: a
// unique_ptr, or a Ref of something in the scene. Args are what an object needs each time it is handed out:
//
//     ObjectPool<engine::Ref<engine::Node>, engine::Vector3> drops{{
//         .Create = [](engine::Vector3) { return MakeDrop(); },
//         .OnGet = [](engine::Ref<engine::Node>& drop, engine::Vector3 place) { drop->SetPosition(place); },
//     }};
template <class T, class... Args>
class ObjectPool {
public:
    explicit ObjectPool(PoolCalls<T, Args...> calls, size_t maxSize = 1000)
        : _calls(std::move(calls)), _maxSize(maxSize) {}
    ~ObjectPool() { Clear(); }
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;

    // Returns the object that was returned last.
    T GetObject(Args... args) {
        T object{};
        if (!_pool.empty()) {
            object = std::move(_pool.back());
            _pool.pop_back();
        } else if (_calls.Create) {
            object = _calls.Create(args...);
        }
        if (_calls.OnGet) _calls.OnGet(object, args...);
        return object;
    }

    // An object that is in the pool already is ignored.
    void Recycle(T object) {
        if (CheckObject(object)) return engine::Log(engine::LogLevel::Warning, "对象池中已有此对象，重复回收无效！");
        if (_calls.Release) _calls.Release(object);
        if (_pool.size() < _maxSize)
            _pool.push_back(std::move(object));
        else if (_calls.OnDestroy)
            _calls.OnDestroy(object);
    }

    bool CheckObject(const T& object) const { return std::find(_pool.begin(), _pool.end(), object) != _pool.end(); }
    size_t Count() const { return _pool.size(); }

    void Clear() {
        for (T& object : std::exchange(_pool, {}))
            if (_calls.OnDestroy) _calls.OnDestroy(object);
    }

private:
    PoolCalls<T, Args...> _calls;
    size_t _maxSize;
    std::vector<T> _pool;
};

}   // namespace game
