#pragma once

#include <functional>

namespace game {

// The callbacks of a pool. Each is optional.
template <class T, class... Args>
struct PoolCalls {
    std::function<T(Args...)> Create;         // called when the pool is empty
    std::function<void(T&, Args...)> OnGet;   // before it is handed out, a new one as well
    std::function<void(T&)> Release;          // when it comes back
    std::function<void(T&)> OnDestroy;        // when it is not kept
};

}   // namespace game
