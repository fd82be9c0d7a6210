#pragma once

#include "engine/core/Result.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

Result<std::string> ReadFile(const std::filesystem::path& file);

// The file holds either its old content or the whole new one, whenever the device stops. Missing folders are made.
Result<> WriteFile(const std::filesystem::path& file, std::string_view content);

// Renames a file that was written next to `target` over it, as WriteFile does.
Result<> MoveIntoPlace(const std::filesystem::path& written, const std::filesystem::path& target);

// Flushes a file's contents, or a folder's entries, so that they survive a power cut.
bool SyncToDisk(const std::filesystem::path& path);

// Whether the name consists of letters, digits, "-" and "_", so that a name from outside can't lead to another folder.
bool IsSafeFolderName(std::string_view name);

}   // namespace engine
