#pragma once

#include "engine/storage/Preferences.h"

#include <filesystem>
#include <string>

namespace engine {

// Information about the machine and the installed game.
class Device {
public:
    static std::string Model();   // such as "ThinkPad X1"
    static std::string Name();    // as set by the owner
    static std::string Type() { return "Desktop"; }
    static bool IsPhone() { return false; }
    static std::string Platform() { return "Linux"; }

    static std::string Language();   // such as "en", from the player's settings
    static std::string Country();    // such as "US"; empty if the system has no such setting

    static std::string ApplicationVersion();

    static std::string Player();   // RunOptions::Player

    // The folder for persistent data. The game may empty it.
    static std::filesystem::path DataFolder();
    // The folder shared by all players of this machine.
    static std::filesystem::path SharedFolder();
};

// Small values stored on the player's device. They are saved when the game quits, pauses or loses focus. Their file is
// next to the data folder.
Preferences& DevicePreferences();
void SavePreferences();

}   // namespace engine
