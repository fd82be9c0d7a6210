#pragma once

#include "engine/core/Enum.h"

#include <string>

namespace game {

ENUM(APIEnvironment, QA, Release)

// Which game server this run talks to. The start-up sets the environment before it creates any module.
struct ServiceConstant {
    static APIEnvironment CurrentEnvironment();
    static void SetEnvironment(APIEnvironment environment);

    // Without a "/" at the end. Empty when the settings name no server and none runs on this machine yet.
    static const std::string& Host();
    // Where requests go when the settings name no server.
    static void SetLocalHost(std::string address);

    // Signs the requests; never sent, logged or shown.
    static const std::string& Appkey();
};

}   // namespace game
