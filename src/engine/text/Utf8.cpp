/*
 * Reads and writes UTF-8 one character at a time, and measures and cuts text in UTF-16 units on
 * top of that. Cuts return views of the original bytes: an invalid byte counts as one unit and
 * stays in the text as it was.
 */
#include "engine/text/Utf8.h"

namespace engine {
namespace {

int Units(char32_t character) { return character > 0xffff ? 2 : 1; }

// Returns a character's length in bytes from its first byte; 0 if that is invalid.
size_t ByteCount(unsigned char first) {
    if (first < 0x80) return 1;
    // Bytes from 0x80 to 0xbf continue a character, and 0xc0 and 0xc1 could only start an overlong
    // form of ASCII.
    if (first < 0xc2) return 0;
    if (first < 0xe0) return 2;
    if (first < 0xf0) return 3;
    return first < 0xf5 ? 4 : 0;
}

}   // namespace

char32_t TakeCharacter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text.front());
    const size_t count = ByteCount(first);
    // Keeps the payload bits of the first byte: the mask is 0x1f for 2 bytes, 0x0f for 3 and 0x07
    // for 4.
    char32_t character = count < 2 ? first : first & (0x7f >> count);
    bool sound = count > 0 && count <= text.size();
    for (size_t i = 1; sound && i < count; ++i) {
        sound = (text[i] & 0xc0) == 0x80;
        character = character << 6 | (text[i] & 0x3f);
    }
    const bool tooLong = (count == 3 && character < 0x800) || (count == 4 && character < 0x10000);
    const bool halfAPair = character >= 0xd800 && character < 0xe000;
    if (!sound || tooLong || halfAPair || character > 0x10ffff) {
        // Drops a single byte, so that a valid character right after a broken start is still read:
        // e2 41 gives BrokenCharacter, then A.
        text.remove_prefix(1);
        return BrokenCharacter;
    }
    text.remove_prefix(count);
    return character;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto following = [&](int shift) { text += char(0x80 | (character >> shift & 0x3f)); };
    if (character < 0x80) {
        text += char(character);
    } else if (character < 0x800) {
        text += char(0xc0 | character >> 6);
        following(0);
    } else if (character < 0x10000) {
        // For example, 0x20ac becomes e2 82 ac.
        text += char(0xe0 | character >> 12);
        following(6);
        following(0);
    } else {
        text += char(0xf0 | character >> 18);
        following(12);
        following(6);
        following(0);
    }
}

int Utf16Length(std::string_view text) {
    int length = 0;
    while (!text.empty()) length += Units(TakeCharacter(text));
    return length;
}

std::string_view Utf16First(std::string_view text, int units) {
    std::string_view rest = text;
    while (!rest.empty()) {
        // Works on a copy, so that a character that no longer fits stays in the rest.
        std::string_view next = rest;
        units -= Units(TakeCharacter(next));
        if (units < 0) break;
        rest = next;
    }
    return text.substr(0, text.size() - rest.size());
}

std::string_view Utf16Last(std::string_view text, int units) {
    for (int length = Utf16Length(text); length > units && !text.empty();) length -= Units(TakeCharacter(text));
    return text;
}

}   // namespace engine
