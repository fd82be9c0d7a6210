#pragma once

#include <filesystem>
#include <map>
#include <string>

class GameDriver;

// Lets the server of the device replace tables, by name. Call it before the game's first frame.
void ServeTables(GameDriver& game, const std::filesystem::path& device,
                 const std::map<std::string, std::string>& tables);

// As the build packs them.
std::string Enciphered(std::string table);

// The text of one of the game's own tables, to which a test can add rows.
std::string TableText(const std::string& name);
