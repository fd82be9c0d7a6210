#pragma once

#include "engine/core/Result.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// MD5 as 32 lower-case hex digits. It identifies versions and detects damage, but offers no security. Thread-safe.
std::string Md5(std::string_view bytes);
Result<std::string> Md5OfFile(const std::filesystem::path& file);

}   // namespace engine
