#pragma once

#include <functional>

namespace game {

// What the owner of a pool does with its objects. Each may be left out.
template <class T, class... Args>
struct PoolCalls {
    std::function<T(Args...)> Create;         // when none is left to use again
    std::function<void(T&, Args...)> OnGet;   // before it is handed out, a new one as well
    std::function<void(T&)> Release;          // when it comes back
    std::function<void(T&)> OnDestroy;        // when it is not kept
};

}   // namespace game
