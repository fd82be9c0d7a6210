#pragma once

#include <filesystem>
#include <string>

namespace tools {

// Throws if the file can't be read.
std::string ReadFile(const std::filesystem::path& file);

// Leaves a file alone that holds the text already, so that nothing which depends on it is made again.
void WriteChanged(const std::filesystem::path& file, const std::string& text);

}   // namespace tools
