#pragma once

#include "framework/hook/Hook.h"

#include <filesystem>
#include <string>

namespace engine {
class Preferences;
}

namespace game {

// The parameters that saving needs besides the user, who comes from ZaveDedi. The start-up sets the first two before
// the local store opens, and the rest before the first request.
struct SaveParams {
    static SaveParams& Ins();

    std::filesystem::path DataFolder;   // holds one folder for each user
    std::string DataKey;                // 32 characters, belongs to the server environment; never logged

    std::string Host;         // address of the game server
    std::string HostSecret;   // what the built-in server wants to hear; empty for all others; never logged
    std::string AppVer;       // of the game

    engine::Preferences* Preferences = nullptr;
    Hook<void(int errorCode)> ExitApp{"ExitApp"};   // called when the server wants the game to end
};

}   // namespace game
