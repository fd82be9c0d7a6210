#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The standard alphabet, padded with "=".
std::string ToBase64(std::string_view bytes);
// Returns nullopt for anything else, blanks and line ends included.
std::optional<std::string> FromBase64(std::string_view text);

}   // namespace engine
