#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// AES-256 with PKCS#7 padding. The key has 32 bytes, the start vector 16; with another length, and for a text that was
// not enciphered with this key, there is no result. The text is worked on in place: move it in to save a copy.
// Any thread.
std::optional<std::string> EncryptEcb(std::string text, std::string_view key);
std::optional<std::string> DecryptEcb(std::string text, std::string_view key);
std::optional<std::string> EncryptCbc(std::string text, std::string_view key, std::string_view start);
std::optional<std::string> DecryptCbc(std::string text, std::string_view key, std::string_view start);

}   // namespace engine
