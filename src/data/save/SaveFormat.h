#pragma once

#include <optional>
#include <string>
#include <string_view>

// How saved data looks on the disk and on its way to the server. The key has 32 bytes. Any thread.
namespace game {

// A row of the local database: Base64 of the enciphered text.
std::string ToRow(std::string json, std::string_view key);
std::optional<std::string> FromRow(std::string_view row, std::string_view key);

// The form for sending: the same, but compressed before it is encrypted.
std::string ToBatch(std::string_view json, std::string_view key);
std::optional<std::string> FromBatch(std::string_view batch, std::string_view key);

}   // namespace game
