#pragma once

#include "engine/core/Result.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

Result<std::string> ReadFile(const std::filesystem::path& file);

// The file holds either its old content or the whole new one, whenever the device stops. Missing folders are made.
Result<> WriteFile(const std::filesystem::path& file, std::string_view content);

// Gives a file that was written beside `target` its place and replaces the old one, as WriteFile does.
Result<> MoveIntoPlace(const std::filesystem::path& written, const std::filesystem::path& target);

// What was written to a file, or the names in a folder, survive a power cut afterwards.
bool SyncToDisk(const std::filesystem::path& path);

// Letters, digits, "-" and "_": a name from outside that leads nowhere else.
bool IsSafeFolderName(std::string_view name);

}   // namespace engine
