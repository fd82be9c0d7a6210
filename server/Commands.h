#pragma once

#include "framework/table/TableReader.h"

#include <filesystem>
#include <memory>
#include <span>
#include <string>

// What r7_server does for an operator. All of it throws with a message for him.
namespace server {

using Words = std::span<char* const>;   // arguments of the program
const char* At(Words words, size_t place);
int Number(const std::string& text);

// The tables of this build, or the newer ones that the folder offers to players.
std::unique_ptr<game::TableReader> OpenTables(const std::filesystem::path& folder);

// Changes or shows what lies in a server's folder, also while a server answers.
void RunCommand(const std::filesystem::path& folder, const std::string& command, Words words);

}   // namespace server
