#pragma once

#include <string>

namespace game {

// Sends every line of the log to a developer's machine. No build does so by itself.
struct LogClient {
    static void Init(std::string url, bool isSend);
    static void OnDestory();   // stops it, and cancels what is being sent
};

}   // namespace game
