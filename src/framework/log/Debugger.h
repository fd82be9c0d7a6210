#pragma once

#include "engine/core/Log.h"
#include "engine/core/value/Enum.h"

namespace game {

// One channel for each developer.
ENUM(LogKey, NONE = -1, DEFAULT, LA, LB, LC, LD, LE)

// Writes log lines by channel. A build shows one channel besides DEFAULT; DEFAULT shows all, NONE none.
//
//     Debugger::Log(LogKey::LC, "silver: ", silver);
class Debugger {
public:
    static void SetEnabledKey(LogKey key);
    static LogKey EnabledKey();

    template <class... Values>
    static void Log(LogKey key, const Values&... values) {
        if (IsShown(key)) engine::Log(engine::LogLevel::Log, values...);
    }
    template <class... Values>
    static void LogError(LogKey key, const Values&... values) {
        if (IsShown(key)) engine::Log(engine::LogLevel::Error, values...);
    }

    static bool IsShown(LogKey key);

    // Nothing in the game calls this yet.
    template <class... Values>
    static void LogWarning(LogKey key, const Values&... values) {
        if (IsShown(key)) engine::Log(engine::LogLevel::Warning, values...);
    }
};

}   // namespace game
