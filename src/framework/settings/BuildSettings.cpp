/*
 * Reads the name=value lines of a settings file into a map, and lets environment variables
 * override them at each query. The file is the one R7_SETTINGS names, or else build.settings near
 * the program.
 */
#include "framework/settings/BuildSettings.h"

#include <cstdlib>
#include <fstream>
#include <stdexcept>

namespace game {
namespace {

std::filesystem::path FindFile() {
    if (const char* named = std::getenv("R7_SETTINGS")) return named;
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::filesystem::path beside = folder / "build.settings";
    // For /a/bin/game this tries /a/bin/build.settings, then takes /a/build.settings unchecked;
    // the constructor throws if it can't be opened.
    return std::filesystem::exists(beside) ? beside : folder.parent_path() / "build.settings";
}

}   // namespace

BuildSettings BuildSettings::OfThisBuild() { return BuildSettings(FindFile()); }

BuildSettings::BuildSettings(const std::filesystem::path& file) : _file(std::filesystem::absolute(file)) {
    std::ifstream in(_file);
    if (!in) throw std::runtime_error("the build settings are missing: " + _file.string());
    for (std::string line; std::getline(in, line);) {
        const size_t sign = line.find('=');
        // Split at the first sign: A=b=c gives A the value b=c. Spaces stay, and a later line
        // replaces an earlier one.
        if (!line.starts_with('#') && sign != std::string::npos) _values[line.substr(0, sign)] = line.substr(sign + 1);
    }
}

std::string BuildSettings::Get(const std::string& name) const {
    if (const char* value = std::getenv(name.c_str())) return value;
    const auto found = _values.find(name);
    if (found == _values.end()) throw std::runtime_error(_file.string() + " has no setting " + name);
    return found->second;
}

std::string BuildSettings::GetForEnvironment(const std::string& name) const {
    // Anything but QA counts as release: X becomes X_RELEASE.
    return Get(name + (Get("R7_API_ENVIRONMENT") == "QA" ? "_QA" : "_RELEASE"));
}

std::filesystem::path BuildSettings::ContentFolder() const { return _file.parent_path() / Get("R7_CONTENT"); }

}   // namespace game
