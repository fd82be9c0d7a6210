#pragma once

#include "engine/core/Callback.h"

#include <functional>

namespace game {

// The callbacks of a pool. Each is optional.
template <class T, class... Args>
struct PoolCalls {
    std::function<T(Args...)> Create;            // called when the pool is empty
    engine::Callback<void(T&, Args...)> OnGet;   // before it is handed out, a new one as well
    engine::Callback<void(T&)> Release;          // when it comes back
    engine::Callback<void(T&)> OnDestroy;        // when it is not kept
};

}   // namespace game
