#pragma once

#include <string>
#include <string_view>

namespace game {

// "1.4" of "1.4.1".
std::string GetVersion(std::string_view fullVer);

// Whether the major and minor part of the new version is higher. Always, when one of the two is empty.
bool IsNewVer(std::string_view currentVer, std::string_view newVer);

}   // namespace game
