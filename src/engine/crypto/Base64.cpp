#include "engine/crypto/Base64.h"

#include <openssl/evp.h>

#include <array>
#include <cstdint>

namespace engine {
namespace {

constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr uint32_t notInAlphabet = 1u << 24;

constexpr std::array<uint32_t, 256> values = [] {
    std::array<uint32_t, 256> table{};
    table.fill(notInAlphabet);
    for (uint32_t i = 0; i < alphabet.size(); ++i) table[uint8_t(alphabet[i])] = i;
    return table;
}();

// Returns the 24 bits of four characters, or a larger number if one of them is invalid.
uint32_t Group(const char* text) {
    const auto value = [&](int i) { return values[uint8_t(text[i])]; };
    const uint32_t foreign = (value(0) | value(1) | value(2) | value(3)) & notInAlphabet;
    return foreign | ((value(0) << 18 | value(1) << 12 | value(2) << 6 | value(3)) & (notInAlphabet - 1));
}

size_t PaddingOf(std::string_view text) {
    if (text.ends_with("==")) return 2;
    return text.ends_with('=') ? 1 : 0;
}

}   // namespace

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                    int(bytes.size()));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    const size_t padding = PaddingOf(text);
    std::string bytes(text.size() / 4 * 3, '\0');
    char* out = bytes.data();
    uint32_t foreign = 0;
    const auto add = [&](const char* characters) {
        const uint32_t group = Group(characters);
        foreign |= group & notInAlphabet;
        *out++ = char(group >> 16);
        *out++ = char(group >> 8);
        *out++ = char(group);
    };

    const size_t whole = text.size() - (padding ? 4 : 0);
    for (size_t i = 0; i < whole; i += 4) add(text.data() + i);
    if (padding) {
        add(std::array{text[whole], text[whole + 1], padding == 1 ? text[whole + 2] : 'A', 'A'}.data());
    }
    if (foreign) return std::nullopt;
    bytes.erase(bytes.size() - padding);
    return bytes;
}

}   // namespace engine
