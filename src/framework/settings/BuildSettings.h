#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace game {

// The keys, addresses and paths of this build, which are kept out of the sources. build.settings.in lists and explains
// them.
class BuildSettings {
public:
    // The file that R7_SETTINGS names, or else build.settings in the folder of the program or the one above it.
    static BuildSettings OfThisBuild();

    explicit BuildSettings(const std::filesystem::path& file);

    // An environment variable of that name beats the file. Throws if neither has it.
    std::string Get(const std::string& name) const;

    // Returns the value for this build's server environment: R7_DATA_KEY reads R7_DATA_KEY_RELEASE.
    std::string GetForEnvironment(const std::string& name) const;

    std::filesystem::path ContentFolder() const;

private:
    std::filesystem::path _file;
    std::map<std::string, std::string, std::less<>> _values;
};

}   // namespace game
