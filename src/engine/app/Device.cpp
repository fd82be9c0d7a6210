/*
 * Answers questions about the machine from environment variables, system files and the run's
 * options, and decides where data is stored. The machine's folder comes first; a named player gets
 * a folder of their own below it, and the preferences file and data folder lie in there. The paths
 * depend on the options, so these have to be set before a folder is first used.
 */
#include "engine/app/Device.h"

#include "engine/app/AppState.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"

#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>
#include <string_view>

namespace engine {
namespace {

using detail::appState;

std::string Variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Such as "de_AT.UTF-8", in the order in which the system itself looks.
std::string Locale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const std::string value = Variable(name); !value.empty()) return value;
    return "";
}

std::filesystem::path FindMachineFolder() {
    const RunOptions& options = appState->options;
    // A given folder is taken as it is, without the Id. A relative XDG_DATA_HOME is ignored like
    // an unset one, in favour of .local/share in the home folder.
    if (!options.DataFolder.empty()) return options.DataFolder;
    const std::filesystem::path chosen = Variable("XDG_DATA_HOME");
    return (chosen.is_absolute() ? chosen : std::filesystem::path(Variable("HOME")) / ".local/share") / options.Id;
}

Lazy<std::filesystem::path> machineFolder(FindMachineFolder);

std::filesystem::path FindFolder() {
    const std::string& player = appState->options.Player;
    if (player.empty()) return *machineFolder;
    // The name becomes part of a path, so a refused one throws here before any path is made from
    // it.
    if (!IsSafeFolderName(player)) throw std::runtime_error("a player is named with letters, digits, - and _");
    return *machineFolder / "players" / player;
}

Lazy<std::filesystem::path> folder(FindFolder);
PerRun<Preferences> preferences([] { return std::make_unique<Preferences>(*folder / "preferences"); });

}   // namespace

std::string Device::Model() {
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    std::string model;
    // If the file is missing, the line stays empty and the result is "PC".
    std::getline(file, model);
    return model.empty() ? "PC" : model;
}

std::string Device::Name() {
    char name[256] = {};
    // The last byte is held back and stays 0, so a name that is cut off still ends.
    return gethostname(name, sizeof name - 1) == 0 ? name : "";
}

std::string Device::Language() {
    const std::string locale = Locale();
    // "de_AT.UTF-8" gives "de", and "C.UTF-8" gives "C", which counts as English.
    const std::string language = locale.substr(0, locale.find_first_of("_.@"));
    return language.empty() || language == "C" || language == "POSIX" ? "en" : language;
}

std::string Device::Country() {
    const std::string locale = Locale();
    const size_t line = locale.find('_');
    if (line == std::string::npos) return "";
    // In "de_AT.UTF-8" the underscore is at 2 and the dot at 5, so 5 - 2 - 1 = 2 letters are
    // taken. Without a dot the length is huge and substr stops at the end.
    return locale.substr(line + 1, locale.find_first_of(".@", line) - line - 1);
}

std::string Device::Player() { return appState->options.Player; }
std::string Device::ApplicationVersion() { return appState->options.Version; }

std::filesystem::path Device::DataFolder() { return *folder / "data"; }
std::filesystem::path Device::SharedFolder() { return *machineFolder / "shared"; }

Preferences& DevicePreferences() { return *preferences; }

void SavePreferences() {
    Preferences* used = preferences.Existing();
    // Preferences that nobody used in this run have nothing to save.
    if (!used) return;
    if (const auto saved = used->Save(); !saved) Log(LogLevel::Error, "preferences are not saved: ", saved.Error());
}

}   // namespace engine
