#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// AES-256 with PKCS#7 padding. The key has 32 bytes and the IV 16. Returns nullopt for other lengths, and for data that
// was not encrypted with this key. It works in place, so move the string in to save a copy. Thread-safe.
std::optional<std::string> EncryptEcb(std::string text, std::string_view key);
std::optional<std::string> DecryptEcb(std::string text, std::string_view key);
std::optional<std::string> EncryptCbc(std::string text, std::string_view key, std::string_view start);
std::optional<std::string> DecryptCbc(std::string text, std::string_view key, std::string_view start);

}   // namespace engine
