#pragma once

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

    // What the game keeps for good lies here. The game may empty it.
    static std::filesystem::path DataFolder();
    // Beside it, so that it stays then: the preferences.
    static std::filesystem::path PreferencesFile();
};

}   // namespace engine
