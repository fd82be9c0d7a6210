#pragma once

#include "engine/core/Result.h"

#include <cstdint>
#include <filesystem>
#include <string_view>

namespace engine {

// Unpacks a zip archive into `folder`, replacing files of the same name and keeping the others. All of it or nothing:
// an archive is refused when it is damaged, unpacks to more than `limit` bytes, or holds a link, a name that leads out
// of the folder or a file without the ending `extension` (such as ".bytes").
//
// This is slow, so call it on a worker. The folder must not be used meanwhile.
Result<> Unzip(const std::filesystem::path& archive, const std::filesystem::path& folder, std::string_view extension,
               uint64_t limit = 256 << 20);

}   // namespace engine
