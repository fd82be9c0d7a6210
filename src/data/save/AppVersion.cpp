/*
 * Shortens version strings to their major and minor part and compares these as numbers, so that a
 * difference in a later part doesn't make a version new.
 */
#include "data/save/AppVersion.h"

#include "engine/core/Log.h"
#include "engine/text/Parse.h"

#include <optional>
#include <utility>

namespace game {
namespace {

std::optional<std::pair<int, int>> MajorMinor(std::string_view version) {
    const size_t dot = version.find('.');
    if (dot == version.npos) return std::nullopt;
    const std::optional<int> major = engine::ParseInt(version.substr(0, dot));
    const std::optional<int> minor = engine::ParseInt(version.substr(dot + 1));
    if (!major || !minor) return std::nullopt;
    return std::pair(*major, *minor);
}

}   // namespace

std::string GetVersion(std::string_view fullVer) {
    const size_t first = fullVer.find('.');
    return std::string(fullVer.substr(0, first == fullVer.npos ? first : fullVer.find('.', first + 1)));
}

bool IsNewVer(std::string_view currentVer, std::string_view newVer) {
    if (currentVer.empty() || newVer.empty()) return true;
    const auto current = MajorMinor(GetVersion(currentVer));
    const auto offered = MajorMinor(GetVersion(newVer));
    // Pairs compare major first, then minor: 1.9 is lower than 1.10, while 1.4.1 and 1.4.2 both
    // become (1, 4) and give false. A version without a dot has no minor part and ends in the
    // error below.
    if (current && offered) return *current < *offered;
    engine::Log(engine::LogLevel::Error, "IsNewVer error:", currentVer, "  ", newVer);
    return false;
}

}   // namespace game
