#pragma once

#include "framework/hook/Hook.h"

#include <filesystem>
#include <string>

namespace engine {
class Preferences;
}

namespace game {

// What saving must know of the run, beside who plays, which ZaveDedi tells. The start-up fills it in: the first two
// before the local store opens, the rest before the first request.
struct SaveParams {
    static SaveParams& Ins();

    std::filesystem::path DataFolder;   // holds one folder for each user
    std::string DataKey;                // 32 characters, belongs to the server environment; never logged

    std::string Host;     // address of the game server
    std::string AppVer;   // of the game

    engine::Preferences* Preferences = nullptr;
    Hook<void(int errorCode)> ExitApp{"ExitApp"};   // asks the game to end, as the server wants it
};

}   // namespace game
