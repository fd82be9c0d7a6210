#pragma once

#include "engine/core/Log.h"

namespace engine {

// Handlers may send again, but a circle of them must end.
class NestedSend {
public:
    NestedSend() { ++_depth; }
    ~NestedSend() { --_depth; }
    NestedSend(const NestedSend&) = delete;
    NestedSend& operator=(const NestedSend&) = delete;

    bool IsTooDeep() const {
        if (_depth <= most) return false;
        Log(LogLevel::Error, "an event was dropped: more than ", most, " handlers send inside each other");
        return true;
    }

private:
    static constexpr int most = 100;
    static inline int _depth = 0;
};

}   // namespace engine
