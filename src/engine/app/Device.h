#pragma once

#include "engine/storage/Preferences.h"

#include <filesystem>
#include <string>

namespace engine {

// What the game may know of the machine it runs on, and of itself.
class Device {
public:
    static std::string Model();   // such as "ThinkPad X1"
    static std::string Name();    // that the owner gave it
    static std::string Type() { return "Desktop"; }
    static bool IsPhone() { return false; }
    static std::string Platform() { return "Linux"; }

    static std::string Language();   // such as "en", from the player's settings
    static std::string Country();    // such as "US"; empty when the settings don't tell

    static std::string ApplicationId();
    static std::string ApplicationVersion();

    static std::string Player();   // RunOptions::Player

    // What the game keeps for good lies here. The game may empty it.
    static std::filesystem::path DataFolder();
    // What all players of this machine have in common.
    static std::filesystem::path SharedFolder();
};

// The small values that the player's device keeps. They are saved when the game is left, pauses or loses the focus.
// Their file lies beside the data folder.
Preferences& DevicePreferences();
void SavePreferences();

}   // namespace engine
