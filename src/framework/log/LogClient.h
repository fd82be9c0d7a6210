#pragma once

#include <string>

namespace game {

// Sends every line of the log to a developer's machine. Nothing in the game starts it yet.
struct LogClient {
    static void Init(std::string url, bool isSend);
    static void OnDestory();   // stops it, and cancels what is being sent
};

}   // namespace game
