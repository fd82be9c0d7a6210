#pragma once

#include "framework/settings/GameSettings.h"

#include <string>

namespace game {

// Which game server this run talks to. The start-up sets the environment before it creates any module.
struct ServiceConstant {
    static APIEnvironment CurrentEnvironment();
    static void SetEnvironment(APIEnvironment environment);

    // Address of the server, without a "/" at the end. Empty if the settings have none; LocalServer then sets it.
    static const std::string& Host();
    static void SetHost(std::string address);

    // Never sent, logged or shown. The first signs the requests, the second enciphers saved data and config tables.
    static const std::string& Appkey();
    static const std::string& DataKey();
};

}   // namespace game
