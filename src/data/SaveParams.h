#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace engine {
class Preferences;
}

namespace game {

// What saving must know of the run. The start-up fills it in: the first three before the local store opens, the rest
// before the first request.
struct SaveParams {
    static SaveParams& Ins();

    std::filesystem::path DataFolder;   // holds one folder for each user
    std::string DataKey;                // 32 characters, belongs to the server environment; never logged
    std::string UID;                    // the player's account

    std::string Host;      // address of the game server
    std::string DevID;     // the device
    std::string AppVer;    // of the game
    std::string DataVer;   // of its data
    std::string OS;

    engine::Preferences* Preferences = nullptr;
    std::function<void(int errorCode)> ExitApp;   // asks the game to end, as the server wants it
};

}   // namespace game
